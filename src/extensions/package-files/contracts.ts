import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ExtensionImageSource } from "#extensions/installed/contracts.ts";

// What an extension says of itself, in the files of its package. Strangers write these, so only texts and pictures
// leave main.

/** The facts in a `package.json` for its readers. */
export type ManifestFacts = {
  readonly name: string;
  readonly version: string | undefined;
  readonly description: string | undefined;
  readonly license: string | undefined;
  readonly author: string | undefined;
  readonly authorEmail: string | undefined;
  /** Where it can be seen, as can the others. */
  readonly repository: string | undefined;
  readonly homepage: string | undefined;
  readonly issues: string | undefined;
  readonly keywords: readonly string[];
  /** The names of the packages that it needs. */
  readonly dependencies: readonly string[];
  /** Paths in the package. */
  readonly images: { readonly icon: string | undefined; readonly banner: string | undefined };
};

export type MarkdownFile = {
  readonly fileName: string;
  readonly content: string;
  /** By the references in the text: the pictures of the package as `data:` addresses. */
  readonly inlinedImages: Readonly<Record<string, string>>;
};

export type ExtensionFiles = {
  /** Nothing for a package that is not on the disk. */
  readonly directoryPath: string | undefined;
  readonly manifest: Result<ManifestFacts, string>;
  readonly readme: MarkdownFile | undefined;
  readonly changelog: MarkdownFile | undefined;
};

/** Reads an extension on the disk, by the path of its `package.json`. It never fails. */
export const readExtensionFilesInjectable =
  getSharedFunction<(packageJsonPath: string) => Promise<ExtensionFiles>>("read-extension-files");

/** Reads a version in the registry without putting anything on the disk. The error is a text for the user. */
export const readPublishedExtensionFilesInjectable = getSharedFunction<
  (name: string, version: string) => Promise<Result<ExtensionFiles, string>>
>("read-published-extension-files");

/** Gives a `data:` address, or nothing for an extension without such a picture. */
export const readExtensionImageInjectable =
  getSharedFunction<
    (source: ExtensionImageSource, kind: "icon" | "banner") => Promise<string | undefined>
  >("read-extension-image");
