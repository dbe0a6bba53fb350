# Sourced by ./play and ./test: checks the SDK and installs the system packages that are named and missing.

cd "$(dirname "${BASH_SOURCE[0]}")/.."

if ! command -v dotnet >/dev/null || ! dotnet --list-sdks | grep -q '^10\.'; then
    echo "Vorn needs the .NET 10 SDK. On Debian and Ubuntu this installs it:"
    echo "    sudo apt-get install dotnet-sdk-10.0"
    exit 1
fi

# need COMMAND-OR-FILE PACKAGE ...: the package is installed when the command or file is not there.
need() {
    local missing=()
    while [ $# -gt 1 ]; do
        if [ ! -e "$1" ] && ! command -v "$1" >/dev/null; then missing+=("$2"); fi
        shift 2
    done
    if [ ${#missing[@]} -eq 0 ]; then return; fi
    if ! command -v apt-get >/dev/null; then
        echo "Please install: ${missing[*]}"
        exit 1
    fi
    echo "Installing ${missing[*]} ..."
    local root=()
    if [ "$(id -u)" -ne 0 ]; then root=(sudo); fi
    "${root[@]}" apt-get update -qq
    DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq "${missing[@]}" >/dev/null
}

# What the program draws with. Other systems than Debian and its kin bring it along with their desktops.
if command -v apt-get >/dev/null; then
    libraries=/usr/lib/$(uname -m)-linux-gnu
    need "$libraries/libGLX_mesa.so.0" libglx-mesa0 "$libraries/libGL.so.1" libgl1 "$libraries/dri" libgl1-mesa-dri \
        "$libraries/libfontconfig.so.1" libfontconfig1
    # Its texts are Chinese; any typeface that has them will do.
    if [ -z "$(fc-list :lang=zh 2>/dev/null | head -1)" ]; then
        need /usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc fonts-noto-cjk
    fi
fi

# The small native part is compiled here.
need cc gcc /usr/include/stdlib.h libc6-dev
