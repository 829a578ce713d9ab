import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";

// What the profiles of the user do to the variables by which programs reach the cluster is undone after them.

type Folders = {
  readonly kubectlFolder: string;
  /** Of the programs that come with the application. */
  readonly programsFolder: string;
};

const firstLine = "# Written by Ostrel at every start of a terminal";

const keepProxyAway = `NO_PROXY=",\${NO_PROXY:-localhost},"
NO_PROXY="\${NO_PROXY//,localhost,/,}"
NO_PROXY="\${NO_PROXY//,127.0.0.1,/,}"
NO_PROXY="localhost,127.0.0.1\${NO_PROXY%,}"
export NO_PROXY`;

/** The init file for bash, in the place of the user's own. */
export const getBashInitFile = ({ kubectlFolder, programsFolder }: Folders): string => `${firstLine}
tempkubeconfig="$KUBECONFIG"
test -f "/etc/profile" && . "/etc/profile"
if test -f "$HOME/.bash_profile"; then
  . "$HOME/.bash_profile"
elif test -f "$HOME/.bash_login"; then
  . "$HOME/.bash_login"
elif test -f "$HOME/.profile"; then
  . "$HOME/.profile"
elif test -f "$HOME/.bashrc"; then
  . "$HOME/.bashrc"
fi
export PATH=${shellQuote(kubectlFolder)}:${shellQuote(programsFolder)}:"$PATH"
export KUBECONFIG="$tempkubeconfig"
${keepProxyAway}
unset tempkubeconfig`;

/**
 * The init file for zsh, which is told to look for its files where this one lies. Some systems have put its
 * history there by then, too.
 */
export const getZshInitFile = ({ kubectlFolder, programsFolder }: Folders): string => `${firstLine}
tempkubeconfig="$KUBECONFIG"
HISTFILE="\${HISTFILE/#$ZDOTDIR/$OLD_ZDOTDIR}"
export ZDOTDIR="$OLD_ZDOTDIR"
test -f "$OLD_ZDOTDIR/.zshenv" && . "$OLD_ZDOTDIR/.zshenv"
test -f "$OLD_ZDOTDIR/.zprofile" && . "$OLD_ZDOTDIR/.zprofile"
test -f "$OLD_ZDOTDIR/.zlogin" && . "$OLD_ZDOTDIR/.zlogin"
test -f "$OLD_ZDOTDIR/.zshrc" && . "$OLD_ZDOTDIR/.zshrc"
kubectlpath=${shellQuote(kubectlFolder)}
binariesDir=${shellQuote(programsFolder)}
p=":$kubectlpath:"
d=":$PATH:"
d=\${d//$p/:}
d=\${d/#:/}
export PATH="$kubectlpath:$binariesDir:\${d/%:/}"
export KUBECONFIG="$tempkubeconfig"
${keepProxyAway}
unset tempkubeconfig
unset OLD_ZDOTDIR`;
