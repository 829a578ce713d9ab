type CommandLine = {
  readonly hasSwitch: (name: string) => boolean;
  /** An empty text when the switch is absent or has no value. */
  readonly valueOf: (name: string) => string;
};

/** The switches a program was started with, such as `--user-data-dir=/x --hidden`, up to a lone `--`. */
export const createCommandLine = (parts: readonly string[] = process.argv): CommandLine => {
  const switches = new Map<string, string>();
  const end = parts.indexOf("--");

  for (const part of end === -1 ? parts : parts.slice(0, end)) {
    const [, name, value = ""] = /^--([^=]+)(?:=(.*))?$/s.exec(part) ?? [];

    if (name) {
      switches.set(name, value);
    }
  }

  return {
    hasSwitch: (name) => switches.has(name),
    valueOf: (name) => switches.get(name) ?? "",
  };
};
