/*
 * Answers what pages ask about sub-windows that are already open: to raise, close, title or name
 * one, whether it is there, and what it was opened with. The handlers look the window up at the
 * time of the call, so a ref to an earlier window also reaches the one that continues it. Titles
 * and names share one setter, which updates the map first and tells the page afterwards.
 */
import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  dismissSubWindowChannel,
  hasSubWindowChannel,
  nameThisSubWindowChannel,
  raiseSubWindowChannel,
  renameSubWindowChannel,
  retitleSubWindowChannel,
  type SubWindowRequest,
  subWindowDescriptorChannel,
  toSubWindowDescriptor,
} from "../channels.ts";
import { getSubWindowKey } from "../contracts.ts";
import { keepSubWindowInjectable } from "./closed-sub-windows.ts";
import {
  findSubWindowInjectable,
  type OpenSubWindow,
  openSubWindowsInjectable,
} from "./open-sub-windows.ts";

export const raiseSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: raiseSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);

    return async ({ placement, ...ref }) => {
      const window = find(ref)?.window;

      // Placed before it is focused, so that it doesn't come to the front at its old place. If no
      // window is found, both steps are skipped and the request still succeeds.
      if (placement) {
        await window?.place(placement);
      }

      await window?.focus();
    };
  },
});

export const dismissSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: dismissSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);

    return (ref) => find(ref)?.window.close();
  },
});

/** Gives an open window another title, which its page shows. A page that is still loading asks for it. */
export const setTitleOfSubWindowInjectable = make("set-title-of-sub-window", (di) => {
  const open = di.inject(openSubWindowsInjectable);

  return (
    { request, window }: OpenSubWindow,
    naming: Pick<SubWindowRequest, "title" | "isNamedFromOutside">,
  ) => {
    // The entry is replaced, as the map is shallow and nobody would notice a title written into
    // the old request. The key comes from that request and not from the ref searched for, which
    // may name an earlier window.
    runInAction(() =>
      open.set(getSubWindowKey(request), { window, request: { ...request, ...naming } }),
    );

    // Without a layout no message is sent. The page then gets the title from its descriptor, which
    // is made from the entry set above.
    if (window.layout.get()) {
      window.send({ channel: nameThisSubWindowChannel.id, data: naming.title });
    }
  };
});

export const retitleSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: retitleSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);
    const setTitle = di.inject(setTitleOfSubWindowInjectable);

    return ({ title, ...ref }) => {
      const open = find(ref);

      // A name from outside outlasts the page's own titles: once named "Mine", a window that
      // titles itself "Pods" stays "Mine".
      if (open && !open.request.isNamedFromOutside) {
        setTitle(open, { title });
      }
    };
  },
});

export const renameSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: renameSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);
    const setTitle = di.inject(setTitleOfSubWindowInjectable);
    const keep = di.inject(keepSubWindowInjectable);

    return ({ name, ...ref }) => {
      const open = find(ref);

      // A blank name changes nothing. Any other is taken with its spaces, as trimming serves the
      // check alone.
      if (open && name.trim() !== "") {
        // Needed twice: the setter puts a new entry into the map, while the one found here keeps
        // the old title, so the descriptor to keep has to merge the naming in again.
        const naming = { title: name, isNamedFromOutside: true };
        setTitle(open, naming);
        // Now, should the application not live to see the window close.
        keep({
          window: open.request,
          descriptor: toSubWindowDescriptor({ ...open.request, ...naming }),
        });
      }
    };
  },
});

export const hasSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: hasSubWindowChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);

    return (ref) => find(ref) !== undefined;
  },
});

export const subWindowDescriptorListenerInjectable = getRequestChannelListenerInjectable({
  channel: subWindowDescriptorChannel,
  getHandler: (di) => {
    const find = di.inject(findSubWindowInjectable);

    return (ref) => {
      const open = find(ref);

      return open && toSubWindowDescriptor(open.request);
    };
  },
});
