/*
 * Turns the files of a package into its facts, its readme and its changelog, with the package's
 * own pictures inlined as data: addresses. Everything is read through a PackageSource, so the same
 * steps serve a folder and an archive. An archive is unpacked in two rounds: findPictures first
 * names the paths that the texts show, and readImage later asks for the same paths, because both
 * go through toPathOfPicture.
 */
import { posix } from "node:path";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { toFilledText } from "#core/utilities/values/filled-text.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { toPerson, toRepositoryAddress, toWebAddress } from "#extensions/registry/contracts.ts";
import type { ExtensionFiles, ManifestFacts, MarkdownFile } from "../contracts.ts";

/** The files of a package, wherever that lies. */
export type PackageSource = {
  readonly directoryPath: string | undefined;
  /** Of what lies at the top. */
  readonly names: () => Promise<readonly string[]>;
  /** Rejects for what is not in the package itself, or too large. */
  readonly read: (path: string) => Promise<Uint8Array>;
};

const imageTypes: Readonly<Record<string, string>> = {
  avif: "image/avif",
  gif: "image/gif",
  jpeg: "image/jpeg",
  jpg: "image/jpeg",
  png: "image/png",
  svg: "image/svg+xml",
  webp: "image/webp",
};

/**
 * The ending decides, in upper or lower case: shot.PNG gives image/png, and notes.txt gives
 * undefined.
 */
const getImageType = (path: string): string | undefined => {
  const extension = path.slice(path.lastIndexOf(".") + 1).toLowerCase();

  // Without the check for own properties, an ending such as "constructor" would find what objects
  // inherit.
  return Object.hasOwn(imageTypes, extension) ? imageTypes[extension] : undefined;
};

/** The path of a picture in the package. Throws for a reference to anything else. */
const toPathOfPicture = (reference: string): string => {
  // The query and the fragment go before decoding, so that an escaped %3F or %23 stays part of the
  // file name: docs/shot%201.PNG?raw=true becomes "docs/shot 1.PNG". A malformed escape throws
  // here.
  const path = decodeURIComponent(reference.replace(/[?#].*$/s, ""));

  // Tested after decoding, so that a scheme with an escaped colon is refused too.
  if (!getImageType(path) || /^(?:[a-z][a-z\d+.-]*:|\/\/)/i.test(path)) {
    throw new Error(`"${reference}" is no picture of the package.`);
  }

  // Both /docs/a.png and ./docs/a.png become docs/a.png, the form that paths have in an archive. A
  // leading ../ survives this, and refusing it is up to the source.
  return posix.normalize(path.replace(/^\/+/, ""));
};

/** Gives nothing for what is no picture of the package. */
export const readImage = async (
  source: PackageSource,
  reference: string,
): Promise<string | undefined> => {
  try {
    const path = toPathOfPicture(reference);
    const bytes = await source.read(path);

    return `data:${getImageType(path)};base64,${Buffer.from(bytes).toString("base64")}`;
  } catch {
    return undefined;
  }
};

/**
 * Inline pictures, img tags and definitions of references, each with the address in its first
 * group. Definitions serve links too, which toPathOfPicture turns down later.
 */
const references = [
  /!\[[^\]]*\]\(\s*<?([^)\s>]+)/g,
  /<img\b[^>]*?\ssrc\s*=\s*["']?([^"'\s>]+)/gi,
  /^\s{0,3}\[[^\]]+\]:\s*<?([^\s>]+)/gm,
];

const mostImages = 100;

/** In characters, of all that one text shows. */
const largestPictures = 50_000_000;

/**
 * Gives each reference once and as it is written, since inlinedImages is keyed by it. They are
 * ordered by pattern and then by place, so definitions are the first to fall beyond the limit.
 */
const findReferences = (markdown: string): readonly string[] => {
  const found = new Set(
    references.flatMap((pattern) =>
      Array.from(markdown.matchAll(pattern), ([, reference = ""]) => reference),
    ),
  );

  return [...found].slice(0, mostImages);
};

const textNames = {
  readme: /^readme(?:\.(?:md|markdown|txt))?$/i,
  changelog: /^(?:changelog|changes|history)(?:\.(?:md|markdown|txt))?$/i,
};

/** Whether a file at the top tells of the package. */
export const isTextOfPackage = (name: string): boolean =>
  name === "package.json" || Object.values(textNames).some((pattern) => pattern.test(name));

const readText = async (
  source: PackageSource,
  names: readonly string[],
  wanted: keyof typeof textNames,
): Promise<Pick<MarkdownFile, "fileName" | "content"> | undefined> => {
  // Of several matches the first by character codes wins, so README.md comes before readme.md. The
  // filter makes a new array, which keeps the sorting away from the caller's names.
  const fileName = names.filter((name) => textNames[wanted].test(name)).sort()[0];

  return fileName === undefined
    ? undefined
    : { fileName, content: Buffer.from(await source.read(fileName)).toString("utf8") };
};

const readMarkdown = async (
  ...[source, ...which]: Parameters<typeof readText>
): Promise<MarkdownFile | undefined> => {
  const text = await readText(source, ...which);

  if (!text) {
    return undefined;
  }

  const inlinedImages: Record<string, string> = {};
  let room = largestPictures;

  for (const reference of findReferences(text.content)) {
    const image = await readImage(source, reference);

    // A picture that no longer fits is left out, but a smaller one after it may still fit. A PNG
    // of 5,000,000 bytes takes 6,666,690 characters, so seven of them fit and the eighth does not.
    if (image && image.length <= room) {
      room -= image.length;
      inlinedImages[reference] = image;
    }
  }

  return { ...text, inlinedImages };
};

const toFacts = (manifest: Readonly<Record<string, unknown>>): ManifestFacts => {
  const { name: author, email: authorEmail } = toPerson(manifest.author);
  // Object() makes an empty object of a missing value, so a manifest without this field does not
  // throw. The bugs and dependencies below rely on the same.
  const { icon, banner } = Object(manifest.ostrelExtension);

  return {
    name: String(manifest.name),
    version: toFilledText(manifest.version),
    description: toFilledText(manifest.description),
    license: toFilledText(manifest.license),
    author,
    authorEmail,
    repository: toRepositoryAddress(manifest.repository),
    homepage: toWebAddress(manifest.homepage),
    issues: toWebAddress(Object(manifest.bugs).url ?? manifest.bugs),
    keywords: Array.isArray(manifest.keywords) ? manifest.keywords.filter(isString) : [],
    dependencies: Object.keys({
      ...Object(manifest.dependencies),
      ...Object(manifest.peerDependencies),
    }),
    images: { icon: toFilledText(icon), banner: toFilledText(banner) },
  };
};

/**
 * A failed read and broken JSON both become an error result, so callers can run this beside other
 * reads without a catch.
 */
export const readManifest = async (source: PackageSource): Promise<ExtensionFiles["manifest"]> => {
  try {
    const manifest = JSON.parse(Buffer.from(await source.read("package.json")).toString("utf8"));

    // JSON.parse also accepts 7 or null, which have no fields to take facts from.
    return isObject(manifest) && "name" in manifest && isString(manifest.name)
      ? result.ok(toFacts(manifest as Readonly<Record<string, unknown>>))
      : result.error("It is not a package.json.");
  } catch (error) {
    return result.error(formatUnknownError(error));
  }
};

export const readPackage = async (source: PackageSource): Promise<ExtensionFiles> => {
  // Without a list of names there is no readme or changelog, but the manifest is still read, as
  // its name is fixed.
  const names = await source.names().catch(() => []);
  const [manifest, readme, changelog] = await Promise.all([
    readManifest(source),
    readMarkdown(source, names, "readme").catch(() => undefined),
    readMarkdown(source, names, "changelog").catch(() => undefined),
  ]);

  return { directoryPath: source.directoryPath, manifest, readme, changelog };
};

/** The paths of the pictures that the texts of a package show, its icon and its banner included. */
export const findPictures = async (source: PackageSource): Promise<ReadonlySet<string>> => {
  const names = await source.names();
  const [manifest, ...texts] = await Promise.all([
    readManifest(source),
    readText(source, names, "readme"),
    readText(source, names, "changelog"),
  ]);
  // A broken manifest costs only the icon and the banner. The pictures in the texts are still
  // found.
  const { icon, banner } = manifest.isOk ? manifest.value.images : {};
  const found = [icon, banner, ...texts.flatMap((text) => findReferences(text?.content ?? ""))];

  return new Set(
    found.flatMap((reference) => {
      // One bad reference is left out here and does not spoil the rest.
      try {
        return reference === undefined ? [] : [toPathOfPicture(reference)];
      } catch {
        return [];
      }
    }),
  );
};
