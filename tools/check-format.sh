#!/usr/bin/env bash
# Checks the whitespace and line length of all C# files against .editorconfig, and that each statement assigns one variable.
# Changes nothing.
set -euo pipefail
cd "$(dirname "$0")/.."
status=0

if ! dotnet format whitespace --folder --verify-no-changes --exclude out/; then
    echo "To fix the whitespace, run: dotnet format whitespace --folder --exclude out/"
    status=1
fi

# dotnet format ignores max_line_length. The UTF-8 locale makes grep count characters instead of bytes.
limit=$(sed -n 's/^max_line_length *= *//p' .editorconfig)
long_lines=$(LC_ALL=C.UTF-8 grep -rnP --include='*.cs' --exclude-dir=out --exclude-dir=.git "^.{$limit}." . || [ $? -eq 1 ])
if [ -n "$long_lines" ]; then
    cut -d: -f1,2 <<<"$long_lines" | sed "s/\$/: line is longer than $limit characters/"
    status=1
fi

# A tuple may assign several variables only if a later value reads the first target, as in a swap: (a, b) = (b, a).
target='[\w.!]+(?:\[[^]]*\][\w.!]*)*'
value='(?:[^(),]|(\((?:[^()]|(?-1))*\)))*'
packed=$(LC_ALL=C.UTF-8 grep -rnP --include='*.cs' --exclude-dir=out --exclude-dir=.git \
    "(?<!var )\((?!_, )(?:$target, )+$target\) = \(" . |
    LC_ALL=C.UTF-8 grep -vP "\(($target), .*\) = \($value, .*(?<![\w.])\1(?!\w)" || [ $? -eq 1 ])
if [ -n "$packed" ]; then
    cut -d: -f1,2 <<<"$packed" | sed 's/$/: assign one variable per statement, so that a search for "name =" finds it/'
    status=1
fi
exit "$status"
