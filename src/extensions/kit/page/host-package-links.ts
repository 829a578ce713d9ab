/*
 * Builds a Markdown guide, and two skills that lead through it, for compiling an extension against
 * the type packages of a locally run host. The guide is made on request, because it holds the path
 * of the running application; the skills are fixed text. The link skill carries no path and sends
 * its reader to the guide by title, while the unlink skill repeats the guide's commands, which
 * need no path. Headings, title and skill names thus tie the three texts together and have to
 * change together.
 */
import { pathToCurrentAppInjectionToken } from "#core/application-paths/contracts.ts";
import { developmentOnlyTag } from "#core/container/blocking.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";
import {
  asScaffoldedExtensionSkillForDevelopmentOnly,
  extensionDevelopmentInstructionInjectionToken,
  getExtensionDevelopmentInstructionInjectableId,
} from "../contracts.ts";

// For who develops the application itself, and an extension with it

const title = "Linking host packages from the running Ostrel development host (development only)";
/**
 * Only text for the reader of the link skill: nothing here opens this path, so the `~` stays
 * unexpanded.
 */
const indexPath = "~/.k8sostrel/extensions/extension-development-instructions/README.md";
const versionsFileName = "extension-dependency-versions.json";
/**
 * Both skill names serve as registered names and as slash commands in the guide and in the other
 * skill, so a rename here reaches every mention.
 */
const linkSkillName = "ostrel-link-host-packages";
const unlinkSkillName = "ostrel-unlink-host-packages";

/**
 * The shell block is in a template literal: `$host` and `$(...)` pass through untouched, but a
 * shell variable written with braces would be interpolated by JavaScript. The path is quoted only
 * where the shell reads it. For an archive `foo.tgz`, `name` becomes `foo`; it is always unpacked,
 * but linked only if the extension already has an entry `foo`, and `package-build` is never
 * linked. The old entry goes first, since `ln -s` onto a link to a folder would put the new link
 * inside that folder.
 */
const getBody = (workingTree: string) => `
The Ostrel that runs is a development build, started from this working tree:

    ${workingTree}

\`npm run build\` there packs the types of all \`@k8sostrel\` packages anew. With links to what it unpacks, every build of your extension checks and bundles against them at once, and nothing has to be published or installed. \`npm link\` is not used for it.

Ostrel writes this file at every start. After it has changed to another branch or working tree, run the block under "Link" again. Links change nothing at run time: Ostrel serves the packages from its own bundle either way.

## Link

Run this in the folder of the extension, after \`npm install\` has run there once:

\`\`\`sh
host=${shellQuote(workingTree)}
mkdir -p node_modules/@k8sostrel "$host/resources/extension-packages/node_modules/@k8sostrel"
for archive in "$host"/resources/extension-packages/*.tgz; do
  name=$(basename "$archive" .tgz)
  target="$host/resources/extension-packages/node_modules/@k8sostrel/$name"
  mkdir -p "$target" && tar -xzf "$archive" --strip-components 1 -C "$target"
  if [ -e "node_modules/@k8sostrel/$name" ] && [ "$name" != package-build ]; then
    rm -rf "node_modules/@k8sostrel/$name" && ln -s "$(realpath "$target")" "node_modules/@k8sostrel/$name"
  fi
done
ls -l node_modules/@k8sostrel
\`\`\`

## Avoid \`npm install\` while linked

Any installation (\`npm install\`, \`npm ci\`, \`npm update\`) silently puts the served copies back. Run the block above again right after it. If a change of the host doesn't show, look first whether \`ls -l node_modules/@k8sostrel\` still shows links.

## Unlink

\`\`\`sh
find node_modules/@k8sostrel -maxdepth 1 -type l -delete
npm install && npm run build
\`\`\`

If the installation answers 404, this Ostrel serves a declared version no more: stay linked until its next build does.

In an extension that Ostrel has made, the skills \`/${linkSkillName}\` and \`/${unlinkSkillName}\` do this. They and this file are there in development builds only. \`@ostrelapp/extension-development\` offers nothing to import, so \`${versionsFileName}\` lacks it.
`;

/**
 * The token in `consumptions` is the one that `instantiate` injects; keep the two in step.
 */
export const hostPackageLinksAsExtensionDevelopmentInstructionInjectable = getInjectable2({
  id: getExtensionDevelopmentInstructionInjectableId("host-package-links"),
  injectionToken: extensionDevelopmentInstructionInjectionToken,
  tags: [developmentOnlyTag],
  consumptions: [pathToCurrentAppInjectionToken],
  // Gives a function, not the instruction itself: the path is asked for and awaited at each call,
  // so the body is built anew each time. Injecting the token yields a function too, hence the
  // second pair of parentheses.
  instantiate: (di) => async () => ({
    title,
    description:
      "Point the extension's `@k8sostrel/*` packages at the working tree of the Ostrel host you are running, so local changes land without publishing.",
    package: { name: "@ostrelapp/extension-development", version: "0.1.4" },
    // A development build runs from the root of its working tree.
    body: getBody(await di.inject(pathToCurrentAppInjectionToken)()),
  }),
});

/**
 * Step 1 finds the guide by `title` and step 2 its block by the heading "Link", so renaming that
 * heading in `getBody` would break this procedure.
 */
export const linkHostPackagesSkillInjectable = asScaffoldedExtensionSkillForDevelopmentOnly({
  name: linkSkillName,
  description:
    "Point this extension's @k8sostrel packages at the working tree of the running Ostrel development host with symlinks, so local host changes land without publishing. Also run it right after any npm install, which voids the links.",
  body: `# Link this extension to the running Ostrel development host

Your job: let this extension build against the packages of the Ostrel that is being developed.

## Procedure

1. Open \`${indexPath}\` and follow the link "${title}". It alone knows the right path: never use one that you remember. If there is no such link, the running Ostrel is no development build: say so and stop.
2. Run its block under "Link" unchanged, from the extension's root.
3. See in the listing that the entries are links into the host's working tree, and say which path that is.

## While linked

- Run this skill again right after any \`npm install\`.
- A change of the host arrives after \`npm run build\` there, this skill, and \`npm run build\` here.
- \`/${unlinkSkillName}\` puts the served packages back.`,
});

/**
 * `-type l` with `-maxdepth 1` deletes just the links themselves: the host's working tree behind
 * them and packages installed as real folders stay. `npm install` has to follow, as it fills the
 * gaps that the deleted links leave. The same commands stand under "Unlink" in `getBody`.
 */
export const unlinkHostPackagesSkillInjectable = asScaffoldedExtensionSkillForDevelopmentOnly({
  name: unlinkSkillName,
  description:
    "Remove the symlinks into the Ostrel development host's working tree and reinstall the published @k8sostrel packages declared in package.json, so the extension builds the way it will for users.",
  body: `# Unlink this extension from the Ostrel development host

Your job: let this extension build the way it does for its users.

## Procedure

1. Run \`ls -l node_modules/@k8sostrel\` in the extension's root. If there are no links, nothing is linked: say so and stop.
2. Run \`find node_modules/@k8sostrel -maxdepth 1 -type l -delete\`, then \`npm install\`.
3. See that no link remains, then run \`npm run build\`.

If the installation answers 404, a declared version is not served yet. Link again with \`/${linkSkillName}\`, and try again after the host's next release.`,
});
