import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";

/** An application as a Linux desktop knows it. */
export type DesktopApplication = {
  /** Names its desktop entry: "ostrel" for `ostrel.desktop`. */
  readonly id: string;
  readonly name: string;
  /** The program and its arguments. */
  readonly command: readonly string[];
  /** An icon's name in the theme, or its absolute path. */
  readonly icon?: string;
  /** The class of its windows, by which the desktop knows them as this application's. */
  readonly windowClass?: string;
};

/** Quotes only what needs it, since some openers stumble over a quoted program. */
const quoteArgument = (argument: string) => {
  const text = argument.replaceAll("%", "%%");

  return /^[^\s"'\\><~|&;$*?#()`]+$/.test(text) ? text : `"${text.replace(/["`$\\]/g, "\\$&")}"`;
};

const escapeValue = (value: string) => value.replaceAll("\\", "\\\\").replaceAll("\n", "\\n");

const describe = (application: DesktopApplication, scheme: string | undefined) => {
  const command = application.command.map(quoteArgument).join(" ");
  const values = {
    Type: "Application",
    Name: application.name,
    Exec: scheme ? `${command} %u` : command,
    Icon: application.icon,
    StartupWMClass: application.windowClass,
    MimeType: scheme && `x-scheme-handler/${scheme};`,
  };
  const lines = Object.entries(values).flatMap(([key, value]) =>
    value ? [`${key}=${escapeValue(value)}\n`] : [],
  );

  return `[Desktop Entry]\n${lines.join("")}`;
};

/** Writes the application's desktop entry. With a scheme, it is given that scheme's addresses to open. */
export const writeDesktopEntry = async (
  folder: string,
  application: DesktopApplication,
  scheme?: string,
) => {
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, `${application.id}.desktop`), describe(application, scheme));
};
