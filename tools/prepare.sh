# Sourced by ./play and ./test: checks for the .NET SDK, lists the system packages that both need, and defines their functions.

cd "$(dirname "${BASH_SOURCE[0]}")/.."

fail() { echo "$1" >&2; exit 1; }

# MSBuild and the shell commands in its targets misread these characters.
case $PWD in *[\"\$\`\%\*\?\\]*) fail "Please move Vorn to a folder without any of \" \$ \` % * ? \\ in its path. Now it is in $PWD" ;; esac

# publish NAME: builds the game, the server and the packer as players get them, to out/NAME, in parallel. The analyzers are left to
# the debug build of ./test.
publish() {
    dotnet publish tools/Programs.slnf --use-current-runtime -p:ProgramsFolder="$1" -p:RunAnalyzers=false \
        --verbosity quiet --nologo -clp:NoSummary || fail "The programs don't build."
}

if ! command -v dotnet >/dev/null || ! dotnet --list-sdks | grep -q '^10\.'; then
    echo "Vorn needs the .NET 10 SDK. On Debian and Ubuntu this installs it:"
    echo "    sudo apt-get install dotnet-sdk-10.0"
    exit 1
fi

missing=()

# need COMMAND-OR-FILE PACKAGE ...: notes each package whose command or file is missing, for install_missing.
need() {
    while [ $# -gt 1 ]; do
        if [ ! -e "$1" ] && ! command -v "$1" >/dev/null; then missing+=("$2"); fi
        shift 2
    done
}

install_missing() {
    if [ ${#missing[@]} -eq 0 ]; then return; fi
    if ! command -v apt-get >/dev/null; then
        echo "Please install: ${missing[*]}"
        exit 1
    fi
    echo "Installing ${missing[*]} ..."
    local root=()
    if [ "$(id -u)" -ne 0 ]; then root=(sudo); fi
    "${root[@]}" apt-get update -qq
    DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# Graphics, sound and font libraries. On systems without apt, the desktop is assumed to provide them.
if command -v apt-get >/dev/null; then
    libraries=/usr/lib/$(uname -m)-linux-gnu
    need "$libraries/libGLX_mesa.so.0" libglx-mesa0 "$libraries/libGL.so.1" libgl1 "$libraries/dri" libgl1-mesa-dri \
        "$libraries/libfontconfig.so.1" libfontconfig1
    # SDL loads these when it opens the window and the sound device. PipeWire serves the PulseAudio library too.
    need "$libraries/libX11.so.6" libx11-6 "$libraries/libXext.so.6" libxext6 "$libraries/libXcursor.so.1" libxcursor1 \
        "$libraries/libXrandr.so.2" libxrandr2 "$libraries/libpulse.so.0" libpulse0
    # Videos and voice messages. The game also runs without them.
    need ffmpeg ffmpeg "$libraries/libopencore-amrnb.so.0" libopencore-amrnb0
    # The packer bundles these fonts, which world/Content/ui/fnt names.
    dejavu=/usr/share/fonts/truetype/dejavu
    need "$dejavu/DejaVuSerif-Bold.ttf" fonts-dejavu-core
    # For the Chinese texts; any font with Chinese glyphs will do.
    if [ -z "$(fc-list :lang=zh 2>/dev/null | head -1)" ]; then
        need /usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc fonts-noto-cjk
    fi
fi

# Compilers for the native libraries, and Recast with Detour for navigation.
need cc gcc c++ g++ /usr/include/stdlib.h libc6-dev /usr/include/recastnavigation/Recast.h librecast-dev
