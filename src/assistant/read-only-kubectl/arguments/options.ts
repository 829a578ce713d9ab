// The options that a model may give to kubectl without asking the user, written as in its help: those with "=" take a
// value. None of them chooses another cluster or user, reads or writes a file, shows credentials or never ends.

const optionsOfAll = [
  "-n, --namespace=",
  "--as=",
  "--as-group=",
  "--as-uid=",
  "--request-timeout=",
];

const optionsOfPrinting = ["-o, --output=", "--template=", "--show-managed-fields"];

const optionsByVerb: Readonly<Record<string, readonly string[]>> = {
  get: [
    ...["-A, --all-namespaces", "-l, --selector=", "--field-selector=", ...optionsOfPrinting],
    ...["-L, --label-columns=", "--show-labels", "--show-kind", "--no-headers", "--sort-by="],
    ...["--ignore-not-found", "--subresource=", "--chunk-size=", "--server-print"],
  ],
  describe: ["-A, --all-namespaces", "-l, --selector=", "--show-events", "--chunk-size="],
  logs: [
    ...["-c, --container=", "--all-containers", "--all-pods", "-l, --selector=", "-p, --previous"],
    ...["--tail=", "--since=", "--since-time=", "--limit-bytes=", "--timestamps", "--prefix"],
    "--ignore-errors",
  ],
  top: [
    ...["-A, --all-namespaces", "-l, --selector=", "--field-selector=", "--sort-by="],
    ...["--containers", "--sum", "--show-capacity", "--no-headers"],
  ],
  "api-resources": [
    ...["--api-group=", "--namespaced", "--verbs=", "--categories=", "-o, --output="],
    ...["--sort-by=", "--no-headers"],
  ],
  "api-versions": [],
  "cluster-info": ["-A, --all-namespaces", "--namespaces=", ...optionsOfPrinting],
  config: ["--minify", "--no-headers", ...optionsOfPrinting],
  events: ["-A, --all-namespaces", "--for=", "--types=", "--no-headers", ...optionsOfPrinting],
  auth: [
    ...["-A, --all-namespaces", "--list", "--subresource=", "--no-headers", ...optionsOfPrinting],
  ],
  explain: ["--recursive", "--api-version=", "--output="],
  version: ["--client", "-o, --output="],
};

/** What a verb takes, as a model reads it: "-n, --namespace=". */
export const getWrittenOptions = (verb: string): readonly string[] =>
  Object.hasOwn(optionsByVerb, verb) ? [...(optionsByVerb[verb] ?? []), ...optionsOfAll] : [];

type KubectlOption = {
  /** "--namespace" */
  readonly name: string;
  readonly takesValue: boolean;
};

/** The options of a verb by each way to write them, "-n" and "--namespace". */
export const getOptionsOfVerb = (verb: string): ReadonlyMap<string, KubectlOption> =>
  new Map(
    getWrittenOptions(verb).flatMap((written) => {
      const names = written.replace("=", "").split(", ");
      const option = { name: names.at(-1) ?? "", takesValue: written.endsWith("=") };

      return names.map((name) => [name, option] as const);
    }),
  );
