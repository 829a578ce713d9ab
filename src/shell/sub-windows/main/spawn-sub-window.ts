/*
 * Opens sub-windows in main. A spawn request first gathers what has to be waited for, then either
 * takes the window that is already open or creates one, enters it in the shared map and starts it.
 * The entry stays until the window closes or fails to start. Messages tell when an opening comes
 * into use and when no window is left that uses it.
 */
import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  createOstrelWindowInjectable,
  type OstrelWindow,
  type OstrelWindowOptions,
  windowPositionAtCursorInjectable,
} from "#shell/windows/main/contracts.ts";
import {
  getOpening,
  type SubWindowRequest,
  spawnSubWindowChannel,
  subWindowClosedChannel,
  subWindowOpeningUseChannel,
  toSubWindowDescriptor,
} from "../channels.ts";
import { getSubWindowKey, getSubWindowSearchParams, type OpeningOptions } from "../contracts.ts";
import { describeClosedSubWindowInjectable } from "./closed-sub-windows.ts";
import { findSubWindowInjectable, openSubWindowsInjectable } from "./open-sub-windows.ts";

/** Opens a window that is not open yet. It is among the open ones at once, so that nobody opens it twice. */
export const openSubWindowInjectable = make("open-sub-window", (di) => {
  const open = di.inject(openSubWindowsInjectable);
  const find = di.inject(findSubWindowInjectable);
  const tell = di.inject(sendMessageToChannelInjectionToken);

  return async (
    request: SubWindowRequest,
    place: Pick<OstrelWindowOptions, "position" | "placement">,
  ) => {
    const { kindId, id, title, resizable } = request;
    const { defaultWidth, defaultHeight, minWidth, minHeight } = request;
    const key = getSubWindowKey(request);
    const opening = getOpening(request);

    // The entry has to go before the search, or the window would find itself and its opening would
    // stay in use. If B continues A and is still open when A leaves, the search finds B and
    // nothing is told.
    const leave = () => {
      runInAction(() => open.delete(key));

      if (!find(opening)) {
        tell(subWindowOpeningUseChannel, { opening, inUse: false });
      }
    };

    const window: OstrelWindow = di.inject(createOstrelWindowInjectable)({
      ...place,
      id: `sub-window-${key}`,
      // What continues another window also takes its place.
      placeId: `sub-window-${getSubWindowKey(opening)}`,
      kind: "sub-window",
      title,
      resizable,
      defaultWidth,
      defaultHeight,
      minWidth,
      minHeight,
      restoresFullScreen: false,
      // The host is looked up when the content is asked for, not when the window is created.
      getContentSource: () => {
        const host = di.inject(hostHeaderBaseForInternalApisInjectionToken);

        return {
          url: `https://${host}/build/sub-window.html?${getSubWindowSearchParams(request)}`,
        };
      },
      onClose: () => {
        // Titles given since the opening are in the map and not in the request of this closure.
        // They have to be read before the entry is deleted below.
        const latest = open.get(key)?.request ?? request;
        tell(subWindowClosedChannel, {
          window: { kindId, id },
          descriptor: toSubWindowDescriptor(latest),
        });
        leave();
      },
    });

    // Nothing is awaited between the caller's search and this entry, so a second request for the
    // same window finds it while it still starts.
    runInAction(() => open.set(key, { request, window }));
    tell(subWindowOpeningUseChannel, { opening, inUse: true });

    try {
      await window.start();
    } catch (error) {
      // Closing may have removed the entry already, and another window may have taken the key
      // since. Comparing the windows keeps that newer entry in the map.
      if (open.get(key)?.window === window) {
        leave();
      }

      throw error;
    }
  };
});

export const spawnSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: spawnSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);
    const describeClosed = di.inject(describeClosedSubWindowInjectable);

    const spawn = async ({
      atCursor,
      placement,
      ...request
    }: SubWindowRequest & Pick<OpeningOptions, "atCursor" | "placement">) => {
      const size = { width: request.defaultWidth, height: request.defaultHeight };
      // Both are waited for at the same time. A given placement wins over the cursor, whose
      // position isn't asked for then.
      const [closed, position] = await Promise.all([
        describeClosed(request),
        atCursor && !placement ? di.inject(windowPositionAtCursorInjectable)(size) : undefined,
      ]);
      // From here on nothing may be waited for: who asks for the same window finds it open.
      const open = find(request);

      if (!open) {
        // A name from outside survives the closing and replaces the requested title. A title that
        // the page gave itself does not: the requested one is used.
        const named = closed?.isNamedFromOutside
          ? { title: closed.title, isNamedFromOutside: true }
          : {};

        return di.inject(openSubWindowInjectable)(
          { ...request, ...named },
          { placement, ...(position && { position }) },
        );
      }

      // The window keeps the request that it was opened with: title and sizes of this call are
      // dropped, and of its wishes just the placement counts.
      await open.window.start();

      if (placement) {
        await open.window.place(placement);
      }
    };

    // Its user may close it while it still loads.
    return (request) => spawn(request).catch(unlessConnectionEnded);
  },
});
