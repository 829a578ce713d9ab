import { getBlock } from "./blocking.ts";
import type { Di2 } from "./di.ts";

/** Every window is of one kind for its whole life. */
export type WindowKind = "application" | "sub-window";

/** The tag of what exists only in the application window. The main process ignores it. */
export const applicationWindowOnly = "application-window-only";

/** The tag of what exists only in sub-windows. The main process ignores it. */
export const subWindowOnly = "sub-window-only";

const tagByKind = { application: applicationWindowOnly, "sub-window": subWindowOnly } as const;

/** The tags that confine an injectable to the given kinds of windows. Without a list it exists in all. */
export const windowOnlyTagsFor = (windows?: readonly WindowKind[]): readonly string[] =>
  windows?.length === 1 ? windows.map((kind) => tagByKind[kind]) : [];

const blocksByKind = {
  application: getBlock(subWindowOnly),
  "sub-window": getBlock(applicationWindowOnly),
} as const;

/** From then on what is confined to the other kind of window never enters the container. */
export const blockInjectablesOfOtherWindows = (
  di: Pick<Di2, "register">,
  windowKind: WindowKind,
): void => di.register(blocksByKind[windowKind]);
