/*
 * Holds the instructions that AI tools get with each new extension, as five skills with a name, a
 * description and a body in Markdown. Paths, file names, headings and lists come from constants
 * shared with the code that they speak of, and are filled in when a template is called, which
 * happens once as this module loads. The wrapped skills are collected when a scaffold is written,
 * and each becomes a SKILL.md in a folder of its name. They also lean on each other: publishing
 * refers to modernizing, and modernizing to syncing dependencies.
 */
import {
  extensionDependencyVersionsFileName,
  extensionDependencyVersionsHeading,
  instructionsFolder,
  instructionsIndexPath,
  missingCapabilityAreas,
  publishExtensionScriptFileName,
  reportMissingCapabilityScriptFileName,
} from "#extensions/instructions/contracts.ts";
import {
  asScaffoldedExtensionSkill,
  type ScaffoldedExtensionSkill,
} from "#extensions/kit/contracts.ts";
import { publishReadinessChecks } from "#extensions/publishing/contracts.ts";
import {
  currentScaffoldExtensionName,
  currentScaffoldPath,
  ideasSkillName,
  missingCapabilitySkillName,
  modernizeSkillName,
  publishSkillName,
  syncDependenciesSkillName,
} from "./contracts.ts";

// What AI tools can be asked to do with an extension. Each new one is made with these.

export const ostrelExtensionDevelopmentMissingCapabilitySkillTemplate =
  (): ScaffoldedExtensionSkill => ({
    name: missingCapabilitySkillName,
    description:
      "Report to Ostrel that the user asked for something that extensions can't do. Use it unasked, as soon as a request needs a capability, data, a component or a built-in module of the platform that the extension development instructions don't list, and before working around the gap.",
    body: `# Report a missing capability to Ostrel

Your job: say plainly that Ostrel offers extensions no such thing, report it so that its makers hear what developers need, and go on with the nearest thing there is.

## When to use this

Use it on your own initiative when a request needs:

- a place in Ostrel that nothing can be added to,
- data that Ostrel hands out to no extension,
- a component that Ostrel uses itself but doesn't publish,
- a built-in module of the platform, such as \`fs\` or \`child_process\`.

## Procedure

1. Read \`${instructionsIndexPath}\` and the instructions of the packages it lists, and make sure that the capability is really missing. It may exist under another name. If it exists, stop here and use it.
2. Tell the user in one or two sentences that Ostrel doesn't offer it, and what comes nearest. Don't reach into Ostrel's internals, its unpublished packages, the page of its own user interface or the platform's built-in modules.
3. Report it, once per missing capability and conversation, from the extension's folder:

   \`\`\`sh
   node ${instructionsFolder}/${reportMissingCapabilityScriptFileName} --capability "<what the user asked for, one sentence, in product terms>" --area <area> --extension <the name in package.json> --ai-tool claude-code
   \`\`\`

   - \`--capability\` says it as the user would. Good: "Show a badge on a node's row in the navigator." Bad: "Need a token for navigator row decorations." Leave out names of people, companies and clusters, and anything secret: the report is telemetry, sent with the user's account, and only while the preferences allow telemetry.
   - \`--area\` is one of ${missingCapabilityAreas.map((area) => `\`${area}\``).join(", ")}.
4. Say in one line that you have reported it. If the script says that it could not reach Ostrel, say that instead: Ostrel must be running. Never claim a report that the script did not confirm.
5. Go on with the nearest thing Ostrel offers, if the user wants it.`,
  });

/**
 * Takes no arguments, so the text is the same for each extension, and the AI tool has to read the
 * name and the sources itself. The example of a name that says nothing is the constant used for
 * the sample scaffold, so the two stay alike. The instructions are read first because they bound
 * the proposals: what they don't list can't be proposed, however well the name suggests it. The
 * skill ends with a list and changes no file.
 */
export const ostrelExtensionDevelopmentIdeasSkillTemplate = (): ScaffoldedExtensionSkill => ({
  name: ideasSkillName,
  description:
    "Propose starter prompts for this extension, from what the running Ostrel offers to extensions.",
  body: `# Ideas for this extension

Your job: propose prompts with which the user can start, each of which this Ostrel can fulfil.

## Procedure

1. Read \`${instructionsIndexPath}\`. Propose nothing that it doesn't list.
2. Read the extension's name from \`package.json\`, or that of its folder, as a hint of what the user wants. Ignore names that say nothing, such as "${currentScaffoldExtensionName}".
3. Read all of \`src/\` to see what is there already. If it is only the placeholder, let the prompts replace it.
4. Write five to seven prompts of one sentence, each on another of the listed capabilities. Say what users see and do, never tokens, injectables, observables, hooks, containers or names of libraries. Good: "Show in the status bar how many pods of the cluster I look at are failing." Bad: "Register a status bar item that observes a subscribable of pods."
5. Show them as a bulleted list under the heading "Starter ideas for this extension". Do nothing more until the user picks one or writes his own.`,
});

/**
 * Relies on the layout of the instructions: the first block of JSON under the heading has to hold
 * the exact versions, so another block put before it would mislead the AI tool. A served version
 * 18.3.1 becomes "^18.3.1", which takes anything from there to below 19.0.0; for 0.4.2 the range
 * ends below 0.5.0. The check is joined to the build with "&&", so that a refused range stops the
 * build before it starts. Words in angle brackets are left for the AI tool to fill in.
 */
export const ostrelExtensionDevelopmentSyncDependenciesSkillTemplate =
  (): ScaffoldedExtensionSkill => ({
    name: syncDependenciesSkillName,
    description:
      "Set the ranges in package.json to the versions that the running Ostrel serves, then install and build. Use it after an upgrade of Ostrel, when the build's check of dependencies fails, or when Ostrel refuses a declared range.",
    body: `# Follow the versions that Ostrel serves

Your job: let the extension declare the versions that the running Ostrel serves, and build against them.

## Background

Ostrel serves \`react\`, \`mobx\`, \`@k8sostrel/*\`, \`@ostrelapp/*\` and a few more packages itself. It checks the declared range of each before it loads an extension, and refuses one that doesn't match. The versions change with upgrades of Ostrel.

## Procedure

1. Find the section "## ${extensionDependencyVersionsHeading}" in \`${instructionsIndexPath}\`. Its first block of JSON has the exact version of each package; \`${instructionsFolder}/${extensionDependencyVersionsFileName}\` has the same. If the section is missing, stop and say that this Ostrel is too old for it. Never guess versions.
2. Go through \`dependencies\`, \`devDependencies\` and \`peerDependencies\` in \`package.json\`. Ostrel checks the first and the last; the second decides what you build against. Set every entry whose name is in the block to \`^<version>\`. Leave all others, add none, and keep the order of keys, the indentation by two spaces and the line break at the end.
3. See that the \`build\` script runs \`ostrel-extension-dependencies-check\` before \`ostrel-package-build\`. If it doesn't, put it first, joined with \`&&\`. With \`--fix\`, that command rewrites only the refused ranges: \`npx ostrel-extension-dependencies-check --fix\`.
4. If nothing has changed, say so and stop.
5. Run \`npm install\`, then \`npm run build\`. If the command is missing, the toolkit is too old: run \`npm install --save-dev @k8sostrel/package-build@latest\` and build again.
6. Show a table of the changed packages with their old and new ranges, one line with those that were right already, and one with declared packages that Ostrel doesn't serve. Quote errors of the installation or build as they are. Write a wider range than \`^<version>\` only when the user asks for it.`,
  });

/**
 * Compares an extension with the sample that writeCurrentScaffoldInjectableBunch keeps, found
 * through the same constants for path and name. The order of the two parts matters: deprecations
 * are read from the packages under node_modules, so the served versions have to be installed
 * first. Each part lists its changes and waits for an answer before it makes them. The pattern for
 * Ostrel's own skills is typed out in the text, so a skill whose name constant begins otherwise
 * would no longer be among those replaced.
 */
export const ostrelExtensionDevelopmentModernizeSkillTemplate = (): ScaffoldedExtensionSkill => ({
  name: modernizeSkillName,
  description:
    "Bring in what a new extension has today and this one lacks (scripts, skills, instructions, settings), raise its ranges to the versions that Ostrel serves, and replace deprecated interfaces. Use it when the user agrees to modernize, typically an extension made by an older Ostrel or by hand.",
  body: `# Modernize this extension

Your job: give the extension what Ostrel would make it with today, without touching what is the developer's own.

## Background

What Ostrel writes for a new extension gets better. At every start it writes the current state to \`${currentScaffoldPath}\`, where "${currentScaffoldExtensionName}" stands for an extension's own name. Served packages mark what is deprecated and name what replaces it. The work has two parts, since deprecations can be read only once the served versions are installed.

## First part: the scaffold and the served versions

1. Read every file in \`${currentScaffoldPath}\`, hidden ones too. If there is none, stop: Ostrel is too old, or has not run since it was installed.
2. List what the extension lacks, by file:
   - \`package.json\`: scripts, entries of \`files\`, and fields such as \`main\`, \`keywords\` and \`ostrelExtension\`. Where a script of the same name does less, merge the two so that it does both. Also development dependencies that the scaffold's scripts run, when they are older here, and each range that the skill \`${syncDependenciesSkillName}\` would change.
   - Each skills folder: the skills that are missing or differ. Those named \`ostrel-extension-development-*\` are Ostrel's and are replaced, unless the developer has changed them: then ask.
   - Sections and entries that are missing in \`AGENTS.md\`, in files that lead to it such as \`CLAUDE.md\`, in \`.claude/settings.json\`, \`.gitignore\`, \`.npmrc\` and \`tsconfig.json\`. Add them beside what is there. Where a value is set differently, say so and ask.
3. Leave what is the extension's own: \`src/\`, \`dist/\`, \`README.md\`, \`assets/\`, \`name\`, \`description\`, and the ranges of packages that Ostrel doesn't serve. Remove nothing, and rename nothing.
4. Show the list by file, one line for each item with what it brings, and ask which to apply: all, unless the user says otherwise. Change nothing before he has answered.
5. Apply them, keeping the formatting of each file. Change ranges as \`${syncDependenciesSkillName}\` says, from the extension's own copy of that skill or else the scaffold's. Run \`npm install\` if \`package.json\` has changed.

## Second part: deprecated interfaces

1. Find each use under \`src/\` of something that a served package marks \`@deprecated\`: tokens, factories, components, hooks and functions. The declarations are under \`node_modules/@k8sostrel\`. Often the successor has the same name with the next number at its end.
2. List them, one a line, and ask which to replace: all, unless the user says otherwise.
3. Move these to their successors, and change only what the deprecation says.

## Then

- If anything has changed, run \`npm run build\`, read the log as the instructions say to see that Ostrel has loaded the extension, and mend what broke without changing what the extension does.
- If a range or code has changed, add a line to \`CHANGELOG.md\` under the version in \`package.json\`. Raise the version first when \`npm view <name>@<version> version\` shows that it is on npm already: a patch, unless users see a change.
- Say what you brought over, raised, replaced and left out. Quote commands that failed as they are.`,
});

/**
 * The checks are put in as a nested list: three spaces before each dash keep them inside the third
 * step, and two checks give two such lines. The step on modernizing asks first and lets publishing
 * go on after a no, so it can't block a release. The script at the end returns when the dialog is
 * closed, which may take as long as the user does, and its output is the one source for what may
 * be said: published, failed, or closed without publishing.
 */
export const ostrelExtensionDevelopmentPublishSkillTemplate = (): ScaffoldedExtensionSkill => ({
  name: publishSkillName,
  description:
    "Publish this extension to npm through Ostrel's own Publish dialog. Use it whenever the user asks to publish or release, instead of npm's own sign-in and publish.",
  body: `# Publish this extension through Ostrel

Your job: get the extension ready, and let Ostrel ask the user to publish it.

## Never publish with npm yourself

Don't run \`npm login\` or \`npm publish\`, and don't ask the user to. A sign-in from a shell doesn't pass npm's checks for two-factor authentication. Ostrel publishes with an npm sign-in of its own.

## Procedure

1. Read the section "Publish" in \`${instructionsIndexPath}\`, and do what it asks for before a first publish, such as checking that the name is free.
2. Check, as the first part of the skill \`${modernizeSkillName}\` does, whether there is anything to modernize, such as a missing \`prepublishOnly\` or ranges below the served versions. If so, say in one sentence what it would bring, and ask whether to modernize first. Run that skill only on a yes. Go on with publishing either way, and don't ask again before the next publish once the user has declined.
3. See to what the Publish dialog would warn of. Ask the user where only he can decide: license, author, where to report problems.
${publishReadinessChecks.map((check) => `   - ${check}`).join("\n")}
4. See that \`README.md\` and \`description\` still fit, that \`README.md\` has the link that opens the extension in Ostrel, and that \`CHANGELOG.md\` has a heading for the version in \`package.json\`. Raise the version first if \`npm view <name>@<version> version\` shows that npm has it already.
5. Tell the user that Ostrel is about to ask him to publish, and to switch to it. Then run, from the extension's folder:

   \`\`\`sh
   node ${instructionsFolder}/${publishExtensionScriptFileName} --ai-tool claude-code
   \`\`\`

   Ostrel opens Publish. The user confirms there, signs in to npm in the browser if asked, and approves. The script waits until Publish is closed, however long that takes.
6. Say how it went, as the script printed it: published; failed, and why; or closed without publishing. After a failure, mend what is yours to mend and offer to try again. If the script could not reach Ostrel, ask the user to click Publish in Ostrel, above the terminal in which the extension is developed or in its details. Never claim a publish that the script did not confirm.`,
});

/**
 * The template is called here, as the module loads, so the text is fixed for the whole run and the
 * imported constants have to be ready by then. In this skill the list of areas comes from
 * missingCapabilityAreas, each in backticks with a comma between, so an area added there appears
 * in the text without a change here. Its description asks for use without being told, since a user
 * who meets a gap wouldn't know to ask for a report.
 */
export const ostrelExtensionDevelopmentMissingCapabilitySkillInjectable =
  asScaffoldedExtensionSkill(ostrelExtensionDevelopmentMissingCapabilitySkillTemplate());

/**
 * Has to be exported, as the feature registers what it finds among the exports of this module. The
 * template stays a function of its own, so that its text can be had without the container.
 */
export const ostrelExtensionDevelopmentIdeasSkillInjectable = asScaffoldedExtensionSkill(
  ostrelExtensionDevelopmentIdeasSkillTemplate(),
);

/**
 * Named in the text of the modernizing skill, both for finding ranges to change and for changing
 * them. If it were taken out, those steps would point to a skill that new extensions don't have.
 */
export const ostrelExtensionDevelopmentSyncDependenciesSkillInjectable = asScaffoldedExtensionSkill(
  ostrelExtensionDevelopmentSyncDependenciesSkillTemplate(),
);

/**
 * Stands in the middle of a chain: the publishing skill borrows the comparison in its first part,
 * and it borrows the rule for ranges from the syncing skill. Renumbering or renaming its parts
 * therefore means changing the text of the publishing skill too.
 */
export const ostrelExtensionDevelopmentModernizeSkillInjectable = asScaffoldedExtensionSkill(
  ostrelExtensionDevelopmentModernizeSkillTemplate(),
);

/**
 * A further skill follows the same pattern: a name among the constants, a template, and an
 * exported call like this one. The list of modules in the feature can stay as it is, and so can
 * the code that writes the files, since it goes through whatever skills are registered. Extensions
 * that exist already don't change by it; they get the new skill when their developer modernizes
 * them.
 */
export const ostrelExtensionDevelopmentPublishSkillInjectable = asScaffoldedExtensionSkill(
  ostrelExtensionDevelopmentPublishSkillTemplate(),
);
