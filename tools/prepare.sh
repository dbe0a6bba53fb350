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
    echo "Vorn needs the .NET 10 SDK. On Ubuntu this installs it:"
    echo "    sudo apt-get install dotnet-sdk-10.0"
    echo "For other systems, see https://dotnet.microsoft.com/download/dotnet/10.0"
    exit 1
fi

# Both lists name packages, each after a command or file that shows that it is installed.
required=()
optional=()
need() { required+=("$@"); }

# missing COMMAND-OR-FILE PACKAGE ...: prints the packages that aren't installed.
missing() {
    while [ $# -gt 1 ]; do
        if [ ! -e "$1" ] && ! command -v "$1" >/dev/null; then echo "$2"; fi
        shift 2
    done
}

# Succeeds if apt-get can be run as root. Asks for the password here, once for all calls.
can_install() {
    command -v apt-get >/dev/null || return
    [ "$(id -u)" -eq 0 ] || { command -v sudo >/dev/null && sudo -v; }
}

run_apt() {
    local root=()
    if [ "$(id -u)" -ne 0 ]; then root=(sudo); fi
    DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get -y -qq --no-install-recommends "$@" >/dev/null || true
}

# advise TITLE PACKAGE ...
advise() {
    echo "$1 On Debian and Ubuntu, run as root:"
    echo "    apt-get install --no-install-recommends ${*:2}"
}

# Installs what is missing, and ends only if a required package still is. Optional packages are tried once, not at each start.
install_missing() {
    local tried=out/optional-packages-tried packages extras package
    mkdir -p out
    touch "$tried"
    packages=$(missing "${required[@]}")
    extras=$(missing "${optional[@]}" | grep -vxFf "$tried" || true)
    if [ -z "$packages$extras" ]; then return; fi
    missing "${optional[@]}" >"$tried"

    echo Installing $packages $extras ...
    if can_install; then
        run_apt update
        if [ -n "$packages" ]; then run_apt install $packages; fi
        # In calls of their own, because one package that a system doesn't have would make the others fail.
        for package in $extras; do run_apt install "$package" 2>/dev/null; done
    fi

    packages=$(missing "${required[@]}")
    extras=$(missing "${optional[@]}")
    if [ -n "$extras" ]; then advise "Some optional packages for sound, films and fonts are missing." $extras; fi
    if [ -n "$packages" ]; then
        advise "Vorn can't start without some packages." $packages
        exit 1
    fi
}

# Graphics, sound and font libraries. On systems without apt, the desktop is assumed to provide them.
if command -v apt-get >/dev/null; then
    libraries=/usr/lib/$(uname -m)-linux-gnu
    need "$libraries/libGLX_mesa.so.0" libglx-mesa0 "$libraries/libGL.so.1" libgl1 "$libraries/dri" libgl1-mesa-dri \
        "$libraries/libfontconfig.so.1" libfontconfig1
    # SDL loads these when it opens the window.
    need "$libraries/libX11.so.6" libx11-6 "$libraries/libXext.so.6" libxext6 "$libraries/libXcursor.so.1" libxcursor1 \
        "$libraries/libXrandr.so.2" libxrandr2
    # The packer bundles these fonts, which world/Content/ui/fnt names.
    need /usr/share/fonts/truetype/dejavu/DejaVuSerif-Bold.ttf fonts-dejavu-core

    # Sound (PipeWire serves the PulseAudio library too), films, voice messages, and the Chinese brush font.
    optional=("$libraries/libpulse.so.0" libpulse0 ffmpeg ffmpeg "$libraries/libopencore-amrnb.so.0" libopencore-amrnb0
        /usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Regular.ttf fonts-lxgw-wenkai)
    # For the Chinese texts; any font with Chinese glyphs will do.
    if [ -z "$(fc-list :lang=zh 2>/dev/null | head -1)" ]; then
        optional+=(/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc fonts-noto-cjk)
    fi
fi

# Compilers for the native libraries, and Recast with Detour for navigation.
need cc gcc c++ g++ /usr/include/stdlib.h libc6-dev /usr/include/recastnavigation/Recast.h librecast-dev
