/*
 * Tells a sub-window's page what it is: that it is a sub-window, which opening it belongs to,
 * which storage key segments it uses and what it is called. The opening needs the descriptor from
 * main, so it is a promise, and so are the segments made from it. The name is set before the frame
 * starts and again when main sends another.
 */
import { beforeFrameStartsFirstInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { toStorageKeySegment } from "#storage/persisted-state/contracts.ts";
import { getOpening, nameThisSubWindowChannel } from "../channels.ts";
import {
  getSubWindowKey,
  isSubWindowInjectionToken,
  subWindowOpeningInjectionToken,
  subWindowStorageKeySegmentsInjectionToken,
} from "../contracts.ts";
import { setNameOfPageInjectionToken, thisSubWindowInjectable } from "./contracts.ts";

const tags = [subWindowOnly];

export const isSubWindowInjectable = getInjectable({
  id: "is-sub-window",
  injectionToken: isSubWindowInjectionToken,
  tags,
  instantiate: () => true as const,
});

export const subWindowOpeningInjectable = getInjectable({
  id: "sub-window-opening",
  injectionToken: subWindowOpeningInjectionToken,
  tags,
  // Without a descriptor, as when the window is closing already, there is nothing to continue, and
  // the opening is worked out from the window's own ref.
  instantiate: async (di) =>
    getOpening({
      ...di.inject(subWindowRefInjectionToken),
      continuesOpeningOf: (await di.inject(thisSubWindowInjectable))?.continuesOpeningOf,
    }),
});

export const subWindowStorageKeySegmentsInjectable = getInjectable({
  id: "sub-window-storage-key-segments",
  injectionToken: subWindowStorageKeySegmentsInjectionToken,
  tags,
  // Made from the opening and not from the window's own ref: if B continues A, both get the same
  // segments, so B comes to the state stored under A's.
  instantiate: async (di) => [
    "sub-window",
    toStorageKeySegment(getSubWindowKey(await di.inject(subWindowOpeningInjectionToken))),
  ],
});

export const nameThisSubWindowAtStartInjectable = getInjectable({
  id: "name-this-sub-window-at-start",
  injectionToken: beforeFrameStartsFirstInjectionToken,
  tags,
  instantiate: (di) => ({
    run: async () => {
      // Main sends no title to a window that has no layout yet, so one given that early arrives
      // with the descriptor. If there is none, the document's title stays as it is.
      const descriptor = await di.inject(thisSubWindowInjectable);

      if (descriptor) {
        di.inject(setNameOfPageInjectionToken)(descriptor.title);
      }
    },
  }),
});

export const nameThisSubWindowListenerInjectable = getMessageChannelListenerInjectable({
  id: "name-this-sub-window",
  channel: nameThisSubWindowChannel,
  tags,
  // The message carries the bare title, so the setter can be the handler as it is.
  getHandler: (di) => di.inject(setNameOfPageInjectionToken),
});
