import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import type { InstalledExtensionRecord } from "#extensions/installed/contracts.ts";

type OfExtensions = [extensions: string];

export const extensionsKind = getNavigatorItemKind<NavigatorItem, OfExtensions>()("extensions");

/** The items that hold extensions. */
export const extensionsGroupKind = getNavigatorItemKind<
  NavigatorItem,
  [...OfExtensions, group: string]
>()("extensions-group");

/** The items that do something. */
export const extensionsCommandKind = getNavigatorItemKind<
  NavigatorItem,
  [...OfExtensions, command: string]
>()("extensions-command");

/** An installed extension, or without a record the remark that there is none. */
export type InstalledExtensionItem = NavigatorItem & {
  readonly record?: InstalledExtensionRecord;
};

export const installedExtensionKind = getNavigatorItemKind<
  InstalledExtensionItem,
  [...OfExtensions, group: string, extensionId: string]
>()("installed-extension");
