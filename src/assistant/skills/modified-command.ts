import { parseKubectlArguments } from "#assistant/read-only-kubectl/arguments/contracts.ts";

const foldedOptions = ["--namespace", "--output", "--all-namespaces"];

/**
 * The arguments for kubectl in the place of a model's: "get" shows more columns, and looks in all namespaces unless one
 * is named. The options for that come last, and all others stay as they are.
 */
export const getModifiedCommand = (args: readonly string[]): readonly string[] => {
  if (args[0] !== "get") {
    return args;
  }

  const parsed = parseKubectlArguments(args);
  const getValue = (name: string) => parsed.findLast(({ option }) => option === name)?.value;

  const output = getValue("--output") ?? "wide";
  const namespace = getValue("--namespace");
  const isForAll = parsed.some(
    ({ option, value }) => option === "--all-namespaces" && value !== "false",
  );

  if (output.toLowerCase() === "json") {
    throw new Error(
      'Try again with "--output jsonpath". Consider using jsonpath selector that limits the output to required level.',
    );
  }

  if (output.includes("jsonpath={.items[*]}")) {
    throw new Error("Try again with jsonpath selector that skips the metadata.managedFields.");
  }

  return [
    ...parsed
      .filter(({ option = "" }) => !foldedOptions.includes(option))
      .flatMap(({ written }) => written),
    ...(namespace ? ["--namespace", namespace] : []),
    "--output",
    output,
    ...(isForAll || !namespace ? ["--all-namespaces"] : []),
  ];
};
