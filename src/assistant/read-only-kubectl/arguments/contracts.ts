type KubectlArgument = {
  /** Of an option as it is written, "-n" or "--namespace". Others have none. */
  readonly option?: string | undefined;
  readonly value?: string | undefined;
  /** All that stands for it on the command line. */
  readonly written: readonly string[];
};

/** Options that take the argument after them, whatever that looks like. The others stand alone. */
const optionsWithValue: ReadonlySet<string> = new Set([
  ...["-o", "--output", "-n", "--namespace", "-l", "--selector", "-L", "--label-columns"],
  ...["-c", "--container", "-s", "--server", "-v", "--template", "--field-selector"],
  ...["--sort-by", "--as", "--tail", "--since"],
]);

/**
 * Reads arguments as kubectl does, so that nothing is an option to it and something else to us. An option that
 * is not known here stands alone, and what follows it is looked at by itself.
 */
export const parseKubectlArguments = (args: readonly string[]): readonly KubectlArgument[] => {
  const remaining = [...args];
  const parsed: KubectlArgument[] = [];

  const add = (option: string, value: string | undefined, written: string) => {
    const next =
      value === undefined && optionsWithValue.has(option) ? remaining.shift() : undefined;

    parsed.push({
      option,
      value: value ?? next,
      written: next === undefined ? [written] : [written, next],
    });
  };

  /** "-Af" is "-A" and "-f", but "-nflux" is "-n" with the value "flux". */
  const addShortOptions = ([letter, ...others]: string) => {
    const option = `-${letter}`;
    const rest = others.join("");

    if (rest.startsWith("=")) {
      add(option, rest.slice(1), `${option}${rest}`);
    } else if (optionsWithValue.has(option)) {
      add(option, rest || undefined, `${option}${rest}`);
    } else {
      add(option, undefined, option);

      if (rest) {
        addShortOptions(rest);
      }
    }
  };

  for (let arg = remaining.shift(); arg !== undefined; arg = remaining.shift()) {
    if (arg.startsWith("--")) {
      const [name = "", ...value] = arg.split("=");

      // To kubectl they are the same.
      const option = name.replaceAll("_", "-");
      add(option, value.length > 0 ? value.join("=") : undefined, arg);
    } else if (arg.startsWith("-") && arg.length > 1) {
      addShortOptions(arg.slice(1));
    } else {
      parsed.push({ written: [arg] });
    }
  }

  return parsed;
};
