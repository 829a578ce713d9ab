/** An option as it is written, "-n" or "--namespace", with the value that it was given. */
export type KubectlOption = { readonly name: string; readonly value: string | undefined };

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
export const parseKubectlArguments = (args: readonly string[]) => {
  const positionals: string[] = [];
  const options: KubectlOption[] = [];
  const remaining = [...args];

  const add = (name: string, value: string | undefined) =>
    options.push({
      name,
      value: value ?? (optionsWithValue.has(name) ? remaining.shift() : undefined),
    });

  for (let arg = remaining.shift(); arg !== undefined; arg = remaining.shift()) {
    if (arg === "--") {
      positionals.push(...remaining.splice(0));
    } else if (arg.startsWith("--")) {
      const [name = "", ...value] = arg.split("=");

      // To kubectl they are the same.
      add(name.replaceAll("_", "-"), value.length > 0 ? value.join("=") : undefined);
    } else if (arg.startsWith("-") && arg.length > 1) {
      addShortOptions(arg.slice(1), add);
    } else {
      positionals.push(arg);
    }
  }

  return { positionals, options };
};

/** "Af" is "A" and "f", but "nflux" is "n" with the value "flux". */
const addShortOptions = (
  letters: string,
  add: (name: string, value: string | undefined) => void,
): void => {
  const [letter = "", ...others] = letters;
  const name = `-${letter}`;
  const rest = others.join("");

  if (rest.startsWith("=")) {
    add(name, rest.slice(1));
  } else if (optionsWithValue.has(name)) {
    add(name, rest || undefined);
  } else {
    add(name, undefined);

    if (rest) {
      addShortOptions(rest, add);
    }
  }
};
