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

export const getImageType = (path: string): string | undefined => {
  const extension = path.slice(path.lastIndexOf(".") + 1).toLowerCase();

  return Object.hasOwn(imageTypes, extension) ? imageTypes[extension] : undefined;
};

/** Gives nothing for what is no picture of the package. */
export const readImage = async (
  source: PackageSource,
  reference: string,
): Promise<string | undefined> => {
  try {
    const path = decodeURIComponent(reference.replace(/[?#].*$/s, ""));
    const type = getImageType(path);

    if (!type || /^(?:[a-z][a-z\d+.-]*:|\/\/)/i.test(path)) {
      return undefined;
    }

    const bytes = await source.read(posix.normalize(path.replace(/^\/+/, "")));

    return `data:${type};base64,${Buffer.from(bytes).toString("base64")}`;
  } catch {
    return undefined;
  }
};

const references = [
  /!\[[^\]]*\]\(\s*<?([^)\s>]+)/g,
  /<img\b[^>]*?\ssrc\s*=\s*["']?([^"'\s>]+)/gi,
  /^\s{0,3}\[[^\]]+\]:\s*<?([^\s>]+)/gm,
];

const mostImages = 100;

const readMarkdown = async (
  source: PackageSource,
  names: readonly string[],
  wanted: RegExp,
): Promise<MarkdownFile | undefined> => {
  const fileName = names.filter((name) => wanted.test(name)).sort()[0];

  if (fileName === undefined) {
    return undefined;
  }

  const content = Buffer.from(await source.read(fileName)).toString("utf8");
  const found = new Set(
    references.flatMap((pattern) =>
      Array.from(content.matchAll(pattern), ([, reference = ""]) => reference),
    ),
  );
  const images = await Promise.all(
    [...found]
      .slice(0, mostImages)
      .map(async (reference) => [reference, await readImage(source, reference)] as const),
  );

  return {
    fileName,
    content,
    inlinedImages: Object.fromEntries(
      images.flatMap(([reference, image]) => (image ? [[reference, image]] : [])),
    ),
  };
};

const toFacts = (manifest: Readonly<Record<string, unknown>>): ManifestFacts => {
  const { name: author, email: authorEmail } = toPerson(manifest.author);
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

export const readManifest = async (source: PackageSource): Promise<ExtensionFiles["manifest"]> => {
  try {
    const manifest = JSON.parse(Buffer.from(await source.read("package.json")).toString("utf8"));

    return isObject(manifest) && "name" in manifest && isString(manifest.name)
      ? result.ok(toFacts(manifest as Readonly<Record<string, unknown>>))
      : result.error("It is not a package.json.");
  } catch (error) {
    return result.error(formatUnknownError(error));
  }
};

export const readPackage = async (source: PackageSource): Promise<ExtensionFiles> => {
  const names = await source.names().catch(() => []);
  const [manifest, readme, changelog] = await Promise.all([
    readManifest(source),
    readMarkdown(source, names, /^readme(?:\.(?:md|markdown|txt))?$/i).catch(() => undefined),
    readMarkdown(source, names, /^(?:changelog|changes|history)(?:\.(?:md|markdown|txt))?$/i).catch(
      () => undefined,
    ),
  ]);

  return { directoryPath: source.directoryPath, manifest, readme, changelog };
};
