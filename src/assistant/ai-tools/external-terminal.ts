import { shellQuote, windowsShellQuote } from "#core/utilities/shells/shell-quoting.ts";
import { shellStartupArgsByFamily } from "#core/utilities/shells/shell-startup.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import type { ExternalTerminalRequest } from "#workspace/ai-tools/contracts.ts";

/** The placeholders of a user's own command. Each stands for a value, which comes quoted. */
export const externalTerminalCommandPlaceholders = {
  command: "{command}",
  directory: "{directory}",
  title: "{title}",
} as const;

const getStartupArguments = ({ shell, command }: ExternalTerminalRequest) =>
  shellStartupArgsByFamily[shellFamilyOf(detectShellType(shell))](shell, command);

/**
 * Does everything by itself, for `sh -c`: many terminals start their shells from a process that runs already,
 * which knows nothing of our folder and variables.
 */
const getLineForSh = (request: ExternalTerminalRequest) =>
  [
    request.dir && `cd ${shellQuote(request.dir)}`,
    ...Object.entries(request.env ?? {}).map(
      ([name, value]) => `export ${name}=${shellQuote(value)}`,
    ),
    `exec ${[request.shell, ...getStartupArguments(request)].map(shellQuote).join(" ")}`,
  ]
    .filter(Boolean)
    .join(" && ");

const appleScriptQuote = (text: string) => `"${text.replace(/[\\"]/g, "\\$&")}"`;

/** How the usual terminals are told their title, and what to run. */
const linuxTerminals = [
  'x-terminal-emulator -T "$title" -e',
  'gnome-terminal --title "$title" --',
  'konsole -p tabtitle="$title" -e',
  'xfce4-terminal -T "$title" -x',
  'kitty -T "$title"',
  'alacritty -T "$title" -e',
  'xterm -T "$title" -e',
];

const systemTerminals = {
  darwin: (request: ExternalTerminalRequest) => {
    const line = appleScriptQuote(getLineForSh(request));
    const title = appleScriptQuote(request.title);

    return [
      "osascript",
      `-e ${shellQuote(`tell application "Terminal" to set custom title of (do script ${line}) to ${title}`)}`,
      `-e ${shellQuote('tell application "Terminal" to activate')}`,
    ].join(" ");
  },

  linux: (request: ExternalTerminalRequest) =>
    [
      `title=${shellQuote(request.title)}`,
      `set -- sh -c ${shellQuote(getLineForSh(request))}`,
      ...linuxTerminals.map(
        (terminal) =>
          `if command -v ${terminal.split(" ", 1)} >/dev/null; then exec ${terminal} "$@"; fi`,
      ),
      "echo 'No terminal was found on this computer.' >&2",
      "exit 127",
    ].join("; "),

  win32: (request: ExternalTerminalRequest) => {
    const isCmd = shellFamilyOf(detectShellType(request.shell)) === "cmd";

    return [
      "start",
      windowsShellQuote(request.title),
      ...(request.dir ? ["/D", windowsShellQuote(request.dir)] : []),
      windowsShellQuote(request.shell),
      // It takes all that follows /K as it stands.
      ...(isCmd
        ? getStartupArguments(request)
        : getStartupArguments(request).map(windowsShellQuote)),
    ].join(" ");
  },
};

/** The command line that opens a terminal: the system's own, unless the user has written another. */
export const getExternalTerminalCommand = (
  platform: keyof typeof systemTerminals,
  ownCommand: string,
  request: ExternalTerminalRequest,
): string => {
  const isWindows = platform === "win32";
  const quote = isWindows ? windowsShellQuote : shellQuote;
  const variables = isWindows
    ? Object.entries(request.env ?? {}).map(([name, value]) => `set "${name}=${value}"&& `)
    : [];

  if (!ownCommand) {
    return `${variables.join("")}${systemTerminals[platform](request)}`;
  }

  const values = {
    [externalTerminalCommandPlaceholders.command]: isWindows
      ? request.command
      : getLineForSh(request),
    [externalTerminalCommandPlaceholders.directory]: request.dir ?? "",
    [externalTerminalCommandPlaceholders.title]: request.title,
  };
  const filledIn = ownCommand.replace(/\{(?:command|directory|title)\}/g, (placeholder) =>
    quote(values[placeholder as keyof typeof values]),
  );

  return `${variables.join("")}${filledIn}`;
};
