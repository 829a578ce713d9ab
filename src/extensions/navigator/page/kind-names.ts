import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";

type OfExtensions = [extensions: string];

export const extensionsKind = getNavigatorItemKind<NavigatorItem, OfExtensions>()("extensions");

/** Those that hold extensions. */
export const extensionsGroupKind = getNavigatorItemKind<
  NavigatorItem,
  [...OfExtensions, group: string]
>()("extensions-group");

/** Those that do something. */
export const extensionsCommandKind = getNavigatorItemKind<
  NavigatorItem,
  [...OfExtensions, command: string]
>()("extensions-command");
