/*
 * Holds the checks of what a package lacks for its users before it is published. Each check judges
 * the parsed package.json and the README text, and carries two wordings of the same matter: a
 * warning for a person and a criterion for an AI tool. The list of criteria is derived from the
 * checks, so both stay in step when an entry is added.
 */
import { isObject } from "#core/utilities/values/defined.ts";
import { ostrelExtensionKeyword } from "#extensions/governance/contracts.ts";

/**
 * Parsed JSON whose fields may hold anything, so each check has to cope with values of a wrong
 * type.
 */
type Manifest = Readonly<Record<string, unknown>>;

/**
 * Gives `undefined` where `ostrelExtension` is absent or no object, so reading a picture does not
 * throw. From `{ "ostrelExtension": { "icon": "a.svg" } }` it gets `a.svg` as the icon and
 * `undefined` as the banner.
 */
const getPicture = (manifest: Manifest, kind: "icon" | "banner") =>
  isObject(manifest.ostrelExtension) ? (manifest.ostrelExtension as Manifest)[kind] : undefined;

/** The texts in the README of a new extension that its maker is to replace. */
export const readmePlaceholders = {
  purpose: "Replace this paragraph with what the extension does for its users.",
  features: "Shows a placeholder in the status bar, so far.",
  usage: "Say where the extension shows up, and how to use it.",
} as const;

type ReadinessCheck = {
  readonly isMissing: (manifest: Manifest, readme: string) => boolean;
  /** For who is about to publish. Words in backticks are code. */
  readonly warning: string;
  /** For the AI tool that is to see to it. */
  readonly check: string;
};

/**
 * The checks for what users of an extension miss where its package lacks it. Nothing of it keeps it from being
 * published.
 */
export const readinessChecks: readonly ReadinessCheck[] = [
  {
    // One text left over is enough, and it must stand there word for word: a README that keeps
    // only the `usage` sentence is reported, one where that sentence was changed is not.
    isMissing: (_manifest, readme) =>
      Object.values(readmePlaceholders).some((text) => readme.includes(text)),
    warning:
      "The README still has text that every new extension begins with. Users read it before they install the extension.",
    check:
      "`README.md` says what the extension does, where it shows up and how to use it, in place of what every new one says",
  },
  {
    // An empty string counts as missing too, here and in the other checks that test a field this
    // way.
    isMissing: ({ license }) => !license,
    warning: "package.json names no license. Without one, others may not use the extension.",
    check: "`license` names a license",
  },
  {
    isMissing: ({ author }) => !author,
    warning: "package.json names no author.",
    check: "`author` names an author",
  },
  {
    isMissing: ({ repository }) => !repository,
    warning:
      "package.json names no repository. Users look there for the source and to report problems, and the images the README refers to by relative path are shown from there.",
    check: "`repository` leads to the source, where images of the README are shown from",
  },
  {
    // The array test comes first because a string also has `includes`, which would match a part of
    // a word.
    isMissing: ({ keywords }) =>
      !Array.isArray(keywords) || !keywords.includes(ostrelExtensionKeyword),
    warning: `package.json lacks the keyword ${ostrelExtensionKeyword}. Without it, Ostrel users will not find the extension in Browse Marketplace.`,
    check: `\`keywords\` has "${ostrelExtensionKeyword}", by which the marketplace finds the extension`,
  },
  {
    isMissing: (manifest) => !getPicture(manifest, "icon"),
    warning:
      "The extension has no icon: Ostrel looks for one under `ostrelExtension.icon` in package.json. Without it, Ostrel shows a puzzle piece for the extension wherever it is listed.",
    check: "`ostrelExtension.icon` is the path of an icon that `files` publishes",
  },
  {
    isMissing: (manifest) => !getPicture(manifest, "banner"),
    warning:
      "The extension has no banner: Ostrel looks for one under `ostrelExtension.banner` in package.json. Without it, the extension's card and tile show none.",
    check: "`ostrelExtension.banner` is the path of a banner that `files` publishes",
  },
  {
    isMissing: ({ bugs }) => !bugs,
    warning:
      "package.json names no place to report problems: Ostrel looks for one under `bugs` in package.json. Without it, the extension's details offer users no way to report a problem.",
    check: "`bugs` says where users report problems",
  },
];

export const publishReadinessChecks: readonly string[] = readinessChecks.map(({ check }) => check);
