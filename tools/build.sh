# Sourced by ./run, ./test and .ci/run: installs what is missing and builds.
#   Build FOLDER "CMAKE OPTIONS" TARGET...
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

#   InstallMissingPackages PACKAGE...
InstallMissingPackages() {
  local missing sudo=()
  missing=$(comm -23 <(printf '%s\n' "$@" | sort) \
    <(dpkg-query -W -f '${db:Status-Abbrev} ${binary:Package}\n' 2>/dev/null |
      sed -n 's/^ii *//p' | sed 's/:.*//' | sort -u))
  [ -z "$missing" ] && return
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "Some packages are missing. Please type this as root, then start again:"
      echo "  apt-get update && apt-get install --no-install-recommends" $missing
      return 1
    fi
    sudo=(sudo)
  fi
  echo "Installing:" $missing
  "${sudo[@]}" apt-get update -qq
  "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# Both caches, and what the game keeps, lie in the home. Some containers and services have none, or only a volume in it.
export HOME=${HOME-~}
[ ! -w "$HOME/.local/share" ] || export XDG_DATA_HOME=${XDG_DATA_HOME:-$HOME/.local/share}
mkdir -p "$HOME" 2>/dev/null && [ -w "$HOME" ] || HOME=$root/build/home

# The compiler cache serves precompiled headers, and work trees that stand side by side, only like this.
export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_NOHASHDIR=1
# Or it reads the precompiled header, 80 MB, for each file.
export CCACHE_INODECACHE=1
CCACHE_BASEDIR=$(dirname "$root")
export CCACHE_BASEDIR

# Pictures of models and the like, kept for a month; in a folder of somebody's own choice, for as long as he likes.
if [ -z "${CONTENT_CACHE:-}" ]; then
  export CONTENT_CACHE=${XDG_CACHE_HOME:-$HOME/.cache}/beacon-isles
  find "$CONTENT_CACHE" -type f -mtime +30 -delete 2>/dev/null || true # another build may be faster
fi
mkdir -p "$CONTENT_CACHE"

# What has been done once for the same list or options is not done again: an unchanged start takes no time. The
# build itself notices when its own files change. Of several starts at once one builds while the others wait.
Build() {
  local folder=$root/build/$1 options=$2 packages=$root/build/.packages lock
  shift 2
  exec {lock}>"$folder.lock"
  flock -n "$lock" || { echo "Waiting for another build to end."; flock "$lock"; }
  cmp -s "$root/tools/packages.txt" "$packages" || InstallMissingPackages $(cat "$root/tools/packages.txt")
  cp "$root/tools/packages.txt" "$packages"
  # A copied checkout would go on building the sources, and in the folder, that it was copied from.
  grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt" || rm -rf "$folder/CMakeCache.txt" "$folder/CMakeFiles" "$folder/build.ninja"
  if [ ! -f "$folder/build.ninja" ] || [ "$options" != "$(cat "$folder/.options" 2>/dev/null)" ]; then
    # shellcheck disable=SC2086
    cmake -S "$root" -B "$folder" -G Ninja $options >"$folder.log" 2>&1 || { cat "$folder.log"; return 1; }
    echo "$options" >"$folder/.options"
  fi
  (cd "$folder" && ninja ${JOBS:+-j "$JOBS"} "$@") && exec {lock}>&- && return
  # A package may have gone since.
  rm -f "$packages"
  return 1
}
mkdir -p "$root/build"
