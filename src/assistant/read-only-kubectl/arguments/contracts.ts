import { getOptionsOfVerb, getWrittenOptions } from "./options.ts";

type KubectlArgument = {
  /** The long name of an option, "--namespace". Of one that is not allowed, what was written. Others have none. */
  readonly option?: string;
  /** Why it is not given to kubectl. */
  readonly refusal?: string | undefined;
  readonly value?: string | undefined;
  /** All that stands for it on the command line. */
  readonly written: readonly string[];
};

/**
 * Reads arguments by the options that a model may give to their verb, which comes first. Any other option stands alone:
 * nobody runs a command that has one.
 */
export const parseKubectlArguments = (args: readonly string[]): readonly KubectlArgument[] => {
  const [verb = ""] = args;
  const options = getOptionsOfVerb(verb);
  const remaining = [...args];
  const parsed: KubectlArgument[] = [];

  const getRefusal = (name: string, value: string | undefined) => {
    const known = options.get(name);

    if (!known) {
      return `The option ${name} is not allowed. "${verb}" takes: ${getWrittenOptions(verb).join("; ")}`;
    }

    return known.takesValue && value === undefined
      ? `The option ${name} needs a value.`
      : undefined;
  };

  const add = (writtenName: string, value: string | undefined, written: string) => {
    const known = options.get(writtenName);
    const next = value === undefined && known?.takesValue ? remaining.shift() : undefined;

    parsed.push({
      option: known?.name ?? writtenName,
      refusal: getRefusal(writtenName, value ?? next),
      value: value ?? next,
      written: next === undefined ? [written] : [written, next],
    });
  };

  /** "-Af" is "-A" and "-f", but "-nflux" is "-n" with the value "flux". */
  const addShortOptions = ([letter, ...others]: string) => {
    const name = `-${letter}`;
    const rest = others.join("");

    if (rest.startsWith("=")) {
      add(name, rest.slice(1), `${name}${rest}`);
    } else if (options.get(name)?.takesValue) {
      add(name, rest || undefined, `${name}${rest}`);
    } else {
      add(name, undefined, name);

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
