import {
  getComputedChannel,
  getMessageChannel,
  getMessageChannelToMain,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import type { SubWindowRef } from "#shell/window-messaging/contracts.ts";
import type { WindowPlacement } from "#shell/windows/contracts.ts";
import type { SpawnSubWindowOptions } from "./contracts.ts";

/** The kind and data that a sub-window is opened with, and what it has been named since. */
export type SubWindowRequest = SubWindowRef &
  SpawnSubWindowOptions["configuration"] & {
    readonly params: unknown;
    readonly version?: number | undefined;
    /** Whether the title is a name that the user gave. */
    readonly isNamedFromOutside?: boolean;
    readonly continuesOpeningOf?: SubWindowRef | undefined;
  };

/** The facts about a sub-window that are needed later on. Plain data. */
export type SubWindowDescriptor = Pick<
  SubWindowRequest,
  "kindId" | "params" | "version" | "title" | "isNamedFromOutside" | "continuesOpeningOf"
>;

export const toSubWindowDescriptor = ({
  kindId,
  params,
  version,
  title,
  isNamedFromOutside,
  continuesOpeningOf,
}: SubWindowRequest): SubWindowDescriptor => ({
  kindId,
  params,
  title,
  ...(version !== undefined && { version }),
  ...(isNamedFromOutside && { isNamedFromOutside }),
  ...(continuesOpeningOf && { continuesOpeningOf }),
});

/** The name that a window is reached by, also when it continues another. */
export const getOpening = ({
  kindId,
  id,
  continuesOpeningOf,
}: SubWindowRef & Pick<SubWindowRequest, "continuesOpeningOf">): SubWindowRef =>
  continuesOpeningOf ?? { kindId, id };

export const spawnSubWindowChannel = getRequestChannel<
  SubWindowRequest & {
    readonly atCursor?: boolean | undefined;
    readonly placement?: WindowPlacement | undefined;
  }
>("spawn-sub-window");

export const raiseSubWindowChannel = getRequestChannel<
  SubWindowRef & { readonly placement?: WindowPlacement | undefined }
>("raise-sub-window");

export const dismissSubWindowChannel = getRequestChannel<SubWindowRef>("dismiss-sub-window");

/** The request of a sub-window for another title. */
export const retitleSubWindowChannel = getRequestChannel<SubWindowRef & { readonly title: string }>(
  "retitle-sub-window",
);

export const renameSubWindowChannel = getRequestChannel<SubWindowRef & { readonly name: string }>(
  "rename-sub-window",
);

/** Main tells one sub-window what it is called now. */
export const nameThisSubWindowChannel = getMessageChannel<string>("name-this-sub-window");

export const hasSubWindowChannel = getRequestChannel<SubWindowRef, boolean>("has-sub-window");

export const subWindowDescriptorChannel = getRequestChannel<
  SubWindowRef,
  SubWindowDescriptor | undefined
>("sub-window-descriptor");

export const openSubWindowsChannel =
  getComputedChannel<
    readonly (SubWindowRef & { readonly title: string; readonly opening: SubWindowRef })[]
  >("open-sub-windows");

/** Tells whether any open window is reached by this name now. */
export const subWindowOpeningUseChannel = getMessageChannel<{
  readonly opening: SubWindowRef;
  readonly inUse: boolean;
}>("sub-window-opening-use");

export const subWindowClosedChannel = getMessageChannelToMain<{
  readonly window: SubWindowRef;
  readonly descriptor: SubWindowDescriptor;
}>("sub-window-closed");

/** As the window was when it closed, for 180 days. */
export const describeClosedSubWindowChannel = getRequestChannel<
  SubWindowRef,
  SubWindowDescriptor | undefined
>("describe-closed-sub-window");
