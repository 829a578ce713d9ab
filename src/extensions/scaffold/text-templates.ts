/*
 * Builds the texts of a scaffolded extension from a few arguments and leaves the writing of files
 * to the caller. Paths, skill names and the package scope come from the contracts modules, so a
 * rename there reaches these texts as well. Four of the templates give a string, while the one for
 * Claude's settings gives an object that the caller has to serialize. Backticks inside the
 * Markdown are escaped, since a bare one would end the template literal.
 */
import {
  extensionDependencyVersionsHeading,
  instructionsIndexPath,
} from "#extensions/instructions/contracts.ts";
import type { ScaffoldedExtensionSkill } from "#extensions/kit/contracts.ts";
import { readmePlaceholders } from "#extensions/publishing/contracts.ts";
import { servedScope } from "#extensions/toolkit/contracts.ts";
import {
  currentScaffoldPath,
  ideasSkillName,
  missingCapabilitySkillName,
  modernizeSkillName,
  publishSkillName,
  syncDependenciesSkillName,
} from "./contracts.ts";

// What people and AI tools read in a new extension

export const readmeMdTemplate = (name: string, link: string) => `# ${name}

${readmePlaceholders.purpose} They read this file in Ostrel and on npm before they install it.

## Features

- ${readmePlaceholders.features}

## Install

[Open ${name} in Ostrel](${link}) and click Install there. The link offers Ostrel for download to those who don't have it.

## Usage

${readmePlaceholders.usage}

## Development

\`npm install\`, then \`npm run build\`. A running Ostrel that has this folder as a local extension loads every build at once.

What an extension can use, with examples, is in \`${instructionsIndexPath}\`. Ostrel writes it at every start.

The packages of \`${servedScope}\` are on no public registry: the Ostrel of your computer serves them to npm while it runs, as \`.npmrc\` says. Without Ostrel, in a CI say, npm needs them from elsewhere. On a computer with Ostrel, run \`npm pack\` for each package of the scope in \`package-lock.json\`, and bring each archive to a registry of your own: \`npm publish ./<archive> --${servedScope}:registry=https://registry.example.com\`. Then name that registry where there is no Ostrel: \`npm config set ${servedScope}:registry https://registry.example.com\` (and remove the line from \`.npmrc\` there).

[CHANGELOG.md](./CHANGELOG.md) lists what changed in each version.
`;

/**
 * The version is put in as it stands, so "1.0.0" gives the heading "## 1.0.0". Entries run newest
 * first: a later version belongs above this section, not at the end.
 */
export const changelogMdTemplate = (version: string) => `# Changelog

What changed in each version, newest first.

## ${version}

- Created the extension.
`;

/**
 * Nothing but the name varies between extensions. The text names no version of a dependency and
 * points to the heading in the instructions instead, because a number written here would be
 * outdated after an upgrade of Ostrel.
 */
export const agentsMdTemplate = (name: string) => `# ${name} — a Ostrel Desktop extension

> This project is an extension that runs inside Ostrel Desktop, an application for working with Kubernetes clusters. Extensions add user interface to it through its injection container: navigator items, status bar items, preference pages, commands, tabs and the like. It is no program, web site or library of its own.

\`dist/index.js\` is a placeholder that Ostrel loads at once. \`src/index.ts\` does the same, and is the place to edit: \`npm run build\` replaces the placeholder.

## Extension development instructions — read this first

> ${instructionsIndexPath}
>
> This file and those beside it are the only source of truth on what an extension can use. Ostrel writes them at every start, for the very build that runs. What they don't list isn't there: say so, and report it with the skill \`${missingCapabilitySkillName}\`, rather than working around it. Read them again after every upgrade of Ostrel.

## Dependency versions follow the Ostrel build

Ostrel serves \`react\`, \`mobx\` and their like, \`@k8sostrel/*\` and \`@ostrelapp/*\` to the extension itself, and refuses to load an extension whose declared ranges don't match what it serves.

- The instructions list the versions under "${extensionDependencyVersionsHeading}". Declare \`^<version>\`.
- The skill \`${syncDependenciesSkillName}\` rewrites the ranges after an upgrade.
- The build runs \`ostrel-extension-dependencies-check\` first. \`npx ostrel-extension-dependencies-check --fix\` rewrites the refused ranges; run \`npm install\` after it. On a computer without Ostrel the check passes, and says that it was skipped.

## Publishing is checked before it happens

\`prepublishOnly\` builds the extension, and refuses to publish it without \`dist/index.js\`, with a range that no Ostrel could load, or a prerelease as the default version. Publish through Ostrel, which checks the same: use the skill \`${publishSkillName}\`.

## Keep up with what Ostrel scaffolds today

Ostrel writes what a new extension has today to \`${currentScaffoldPath}\` at every start. When this extension lacks something of it, offer to bring it over with the skill \`${modernizeSkillName}\`, and do it only when the user agrees.
`;

/**
 * The slash before each name makes it a command to type, so the names have to equal those in the
 * skill files. The path of the instructions is a parameter here, whereas the Markdown templates
 * take it from the constant.
 */
export const claudeSettingsJsonTemplate = (instructionsPath: string) => ({
  companyAnnouncements: [
    `Get started with your Ostrel extension: /${ideasSkillName} (starter prompts), /${syncDependenciesSkillName} (after an upgrade of Ostrel), /${missingCapabilitySkillName} (tell Ostrel what extensions lack), /${publishSkillName} (publish through Ostrel), /${modernizeSkillName} (bring in what a new extension has today). What this Ostrel offers to extensions: ${instructionsPath}`,
  ],
});

/**
 * JSON.stringify quotes the description, and YAML reads such a string: `Fix: "x"` becomes `"Fix:
 * \"x\""`, where the bare colon would break the front matter. The name is written unquoted and
 * must be plain. The opening dashes have to be the first characters of the file, hence no line
 * break after the backtick. Trimming the body leaves one blank line above it and one line break at
 * the end.
 */
export const renderSkillFile = ({ name, description, body }: ScaffoldedExtensionSkill) =>
  `---
name: ${name}
description: ${JSON.stringify(description)}
user_invocable: true
---

${body.trim()}
`;
