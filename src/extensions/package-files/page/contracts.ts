import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { ExtensionImageSource } from "#extensions/installed/contracts.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";
import type { MarkdownFile } from "../contracts.ts";

// What views draw of extensions

/** The text that an extension's makers have written, with the pictures of its package. */
export const ExtensionMarkdown = getInjectionTokenComponent2<{ readonly file: MarkdownFile }>({
  id: "extension-markdown",
})();

/** A fact beside the texts of an extension, which may lead to a page and be copied. */
export const ExtensionFact = getInjectionTokenComponent2<{
  readonly label: string;
  readonly to?: string | undefined;
  readonly onLinkOpened?: (() => void) | undefined;
  /** Shows a button that copies this. */
  readonly copied?: string | undefined;
  /** The address, unless given. */
  readonly children?: string | undefined;
}>({ id: "extension-fact" })();

type PictureProps = { readonly source: ExtensionImageSource | undefined };

/** The usual sign of extensions stands for one without an icon. */
export const ExtensionSourceIcon = getInjectionTokenComponent2<
  PictureProps & { readonly $size: TShirtSize; readonly $faded?: boolean }
>({ id: "extension-source-icon" })();

/** Twice as wide as high. There is none for an extension without one. */
export const ExtensionSourceBanner = getInjectionTokenComponent2<PictureProps>({
  id: "extension-source-banner",
})();

type OfDirectory = { readonly directoryPath: string };

export const ExtensionDirectoryIcon = getInjectionTokenComponent2<
  OfDirectory & { readonly $size: TShirtSize }
>({ id: "extension-directory-icon" })();

export const ExtensionDirectoryBanner = getInjectionTokenComponent2<OfDirectory>({
  id: "extension-directory-banner",
})();
