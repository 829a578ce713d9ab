/*
 * Builds the texts for makers of extensions as plain strings, without touching the disk. One path
 * renders a single instruction and appends an install command, derived from the imports in its
 * examples. The other renders the index by joining an opening, advice on logs, the served versions
 * and a list of instructions grouped by package. The JSON of versions is used both as a file of
 * its own and inside the index. Links in the index are bare file names, so each instruction has to
 * be written beside the index under its `fileName`.
 */
import type { ServedPackage } from "#extensions/kit/contracts.ts";
import {
  extensionDependencyVersionsFileName,
  extensionDependencyVersionsHeading,
} from "./contracts.ts";

// What AI tools and people read first when they make an extension

type WrittenInstruction = {
  readonly fileName: string;
  readonly title: string;
  readonly description: string;
  readonly package: { readonly name: string; readonly version: string };
  readonly body: string;
};

/** What brings the packages that the examples of a text import, in the versions that the application serves. */
const getInstallation = (body: string, packages: readonly ServedPackage[]): string => {
  const imported = new Set(
    Array.from(body.matchAll(/ from "((?:@[^/"]+\/)?[^/"]+)[^"]*";$/gm), ([, name]) => name),
  );
  // Names that aren't served drop out here, among them the "." that a relative import such as
  // "./model" yields.
  const wanted = packages
    .filter(({ name }) => imported.has(name))
    // Of its own packages, the application has one version only.
    .map(({ name, version }) => (name.startsWith("@") ? name : `${name}@${version}`))
    .sort();

  // The text brings its own blank line before it, so it can follow the body directly. With nothing
  // to install it is empty, and no bare `npm install` is shown.
  return wanted.length > 0
    ? `\n\nThis installs all that is imported here:\n\n\`\`\`sh\nnpm install ${wanted.join(" ")}\n\`\`\``
    : "";
};

/**
 * The body is trimmed so that blank lines at its ends don't add to those of the template.
 */
export const getInstructionFile = (
  instruction: WrittenInstruction,
  packages: readonly ServedPackage[],
): string =>
  `# ${instruction.title}

_From \`${instruction.package.name}\` (${instruction.package.version})_

> ${instruction.description}

${instruction.body.trim()}${getInstallation(instruction.body, packages)}
`;

/** The versions of packages, as JSON. */
export const getVersionsFile = (packages: readonly ServedPackage[]): string =>
  `${JSON.stringify(
    Object.fromEntries(
      packages
        .map(({ name, version }) => [name, version] as const)
        .sort(([one], [other]) => one.localeCompare(other)),
    ),
    undefined,
    2,
  )}\n`;

/**
 * This choice is where the permission to drive the application enters the index, so the index is
 * out of date once that permission changes.
 */
const getScreenshotAdvice = (drivingAllowed: boolean) =>
  drivingAllowed
    ? `Ask the user whether you should take them. Only if he agrees, and only with "Allow AI to access UI" switched on above the terminal, drive Ostrel to where the extension shows and save each screenshot under \`assets/\` with Ostrel's screenshot function.`
    : `Ask the user for them, and put them under \`assets/\`.`;

/**
 * The template starts with a line break, which `getIndexFile` trims before it joins the sections.
 */
const getOpening = (link: string, drivingAllowed: boolean) => `
You are making an extension of Ostrel Desktop, an application for working with Kubernetes clusters. An extension runs inside each of its windows. It can use what is listed here, and nothing else: no module of Node.js, and nothing of Ostrel's that isn't listed.

Start with an instruction below that comes near to what the user wants. Each has a whole example that works as it stands.

- A file under \`src/\` named \`*.injectable.ts\` or \`*.injectable.tsx\` is part of the extension as soon as it is there.
- Install what you import: \`npm install @k8sostrel/table-contracts\`, say. At its end, each instruction has the command for its examples.
- \`npm run build\` checks and builds the extension, and Ostrel then loads it anew within a second or two.
- Ostrel's own functions appear to you as skills named \`ostrel-function-…\`, under \`.agents/skills\` and \`.claude/skills\`, whether or not there are some for seeing and driving Ostrel among them.

## Screenshots

Users decide by the \`README.md\` whether to install an extension, so it should show screenshots of it. ${getScreenshotAdvice(drivingAllowed)} \`files\` in \`package.json\` publishes \`assets/\`. Don't ask again for screenshots that the user has declined.

## Publish

Users find the extension on npm, through Ostrel's marketplace. Publish with the skill \`ostrel-extension-development-publish\`, never with npm itself. Before the first time:

- Check that the name is free: \`npm view <name>\` answers 404 for one that is. A scope of the user's own, as in \`@anna/backups\`, is always free.
- Put a link into \`README.md\` that opens the extension in Ostrel: ${link}`;

const getLogsSection = (logsFolder: string) => `## Ostrel logs

Read the log a few seconds after every build. A build makes Ostrel load the extension again, and the log says how that went. The logs are in

\`\`\`
${logsFolder}
\`\`\`

There is a folder for each run of Ostrel, named after the time it started at in ISO 8601 with "-" in place of ":". In it, \`ostrel-renderer-root-frame.log\` is the log of the window where extensions run, and \`ostrel-main.log\` that of the main process. At 1 MB, each goes on in a new file: the one without a number is the newest.

\`\`\`sh
log="$(ls -td ${JSON.stringify(logsFolder)}/*/ | head -1)ostrel-renderer-root-frame.log"

# How the last attempts to load extensions went
grep -F "[EXTENSION-INSTALLATION]" "$log" | tail -20

# What happens from now on
tail -f "$log" | grep -E "\\[EXTENSION-INSTALLATION\\]|Uncaught error|Unhandled promise rejection"

# Everything of late
tail -200 "$log"
\`\`\`

### What your extension looks like there

- It runs: \`Installed extension "<path to its package.json>".\`
- It doesn't: a line with the path of its \`package.json\` and the reason. It imports what Ostrel doesn't offer, it declares a range that Ostrel can't serve, its entry point isn't there or exports nothing, or its code throws.
- It runs, and fails later: \`Uncaught error in renderer process\` or \`Unhandled promise rejection in renderer process\` with the stack, without the tag.

What the extension itself prints goes to the console of the window's developer tools only.`;

const getDependencySection = (packages: readonly ServedPackage[]) => {
  const heading = `## ${extensionDependencyVersionsHeading}`;
  // The JSON ends with a line break of its own, which puts the closing fence on a separate line.
  const getBlock = (shown: readonly ServedPackage[]) =>
    `\`\`\`json\n${getVersionsFile(shown)}\`\`\``;
  const internal = packages.filter(({ isInternal }) => isInternal);

  // The heading stays even without packages, because other texts may refer to it. Internal
  // packages get a block of their own only if there are some. If all are internal, the first block
  // is still there, as `{}`.
  return packages.length === 0
    ? `${heading}\n\n_This build advertises no extension dependencies._`
    : [
        heading,
        `Ostrel serves these packages itself, and refuses an extension that declares a range which the served version doesn't satisfy. Declare \`^<version>\` for each one you use, and check again after every upgrade of Ostrel. \`${extensionDependencyVersionsFileName}\` has the same versions. The command \`ostrel-extension-dependencies-check\` of \`@k8sostrel/package-build\` fails a build on a refused range, and rewrites the ranges with \`--fix\`; the \`build\` script of an extension that Ostrel has made runs it first. Packages that aren't listed are the extension's own: they come from what it has installed, and nobody checks their ranges.`,
        getBlock(packages.filter(({ isInternal }) => !isInternal)),
        ...(internal.length > 0
          ? [
              "The following are served only to extensions with the internal tier. Don't import them.",
              getBlock(internal),
            ]
          : []),
      ].join("\n\n");
};

const getCapabilitiesSection = (
  instructions: readonly WrittenInstruction[],
  packages: readonly ServedPackage[],
) => {
  const heading = "## Capabilities by package";
  // Whether a package is internal is known from the served packages, not from the instructions. A
  // package that has instructions but isn't served therefore gets no remark.
  const internal = new Set(packages.flatMap(({ name, isInternal }) => (isInternal ? [name] : [])));
  const byPackage = Map.groupBy(instructions, (instruction) => instruction.package.name);
  const sections = [...byPackage]
    .sort(([one], [other]) => one.localeCompare(other))
    .map(([name, ofPackage]) => {
      const remark = internal.has(name) ? ", Ostrel-internal: not for extensions to import" : "";
      const lines = ofPackage
        .toSorted((one, other) => one.title.localeCompare(other.title))
        .map(({ title, fileName, description }) => `- [${title}](${fileName}) — ${description}`);

      // The version is that of the first instruction in the group, so the instructions of one
      // package are expected to name the same version. A group is never empty, since it exists
      // only because an instruction fell into it.
      return `### ${name} (${ofPackage[0]?.package.version})${remark}\n\n${lines.join("\n")}`;
    });

  return [
    heading,
    ...(sections.length > 0
      ? sections
      : ["_No extension development instructions are currently available._"]),
  ].join("\n\n");
};

export const getIndexFile = ({
  link,
  drivingAllowed,
  logsFolder,
  packages,
  instructions,
}: {
  /** Opens an extension in the application, with "<name>" in the place of its name. */
  readonly link: string;
  readonly drivingAllowed: boolean;
  readonly logsFolder: string;
  readonly packages: readonly ServedPackage[];
  /**
   * May be empty: the section then says so under its heading.
   */
  readonly instructions: readonly WrittenInstruction[];
}): string =>
  `${[
    "_Ostrel wrote this file as it loaded. It says what this very build offers to those who make extensions._",
    getOpening(link, drivingAllowed).trim(),
    getLogsSection(logsFolder),
    getDependencySection(packages),
    getCapabilitiesSection(instructions, packages),
  ].join("\n\n")}\n`;
