/*
 * Joins two peers in memory, each one's `transmit` feeding the other's `receive`, so that tests
 * drive the page's dialogs through the real encoding and request handling. Each connection has to
 * be closed with `disconnect`, because the patched `attachShadow` and the modal element belong to
 * the whole test page.
 */
import { vi } from "vitest";
import { createPeer, type Peer, type PeerTransport } from "../connection/peer.ts";
import { createServices } from "../connection/services.ts";
import type { MenuTarget } from "../main/menus/menu-target.ts";
import { serveDialogsAndMenus } from "../page/serve-dialogs-and-menus.ts";

/** Main and a page, joined in the one page that a test runs in. */
export const connectPage = (runRole: MenuTarget["runRole"] = () => {}) => {
  // Locators look only into shadow roots that are open.
  const { attachShadow } = Element.prototype;
  const opened = vi.spyOn(Element.prototype, "attachShadow").mockImplementation(function (
    this: Element,
    options,
  ) {
    return attachShadow.call(this, { ...options, mode: "open" });
  });
  const services = createServices<MenuTarget>();
  const pageServices = createServices<Peer>();
  const toPage: Peer & PeerTransport = createPeer({
    services,
    sender: () => ({ page: toPage, runRole }),
    // Delivery waits for a microtask, so the sender's call finishes first: `request` notes its id
    // only after it has posted.
    transmit: (bytes) => queueMicrotask(() => toMain.receive(bytes)),
  });
  const toMain: Peer & PeerTransport = createPeer({
    services: pageServices,
    sender: () => toMain,
    transmit: (bytes) => queueMicrotask(() => toPage.receive(bytes)),
  });
  const release = serveDialogsAndMenus(pageServices);

  return {
    /** Main's end. */
    peer: toPage,
    services,
    disconnect: () => {
      toPage.end();
      toMain.end();
      release();
      opened.mockRestore();
      document.querySelector("desktop-modal")?.remove();
    },
  };
};
