/*
 * Opens an iframe over the whole window, on a subdomain of our own origin, and gives its opener a
 * way to post to it and close it. The frame starts hidden and is clipped to whatever area its page
 * reports as drawn. Messages posted early wait until the page reports that it listens; what isn't
 * a frame report goes to the opener.
 */
import { provide } from "#core/container/injectable.ts";
import { openStrangersFrameInjectionToken } from "../contracts.ts";
import { type DrawnArea, isFrameReport } from "./messages.ts";

const createElement = (address: string) => {
  const element = document.createElement("iframe");
  element.src = address;
  // Another colour scheme than that of the page in it would give it a background.
  element.style.cssText =
    "position: fixed; inset: 0; z-index: 900; width: 100%; height: 100%; border: none; color-scheme: light";

  return element;
};

/** Otherwise a frame that is gone or hidden would keep the keyboard. */
const giveBackKeyboard = (element: HTMLElement) => {
  if (document.activeElement === element) {
    element.blur();
    window.focus();
  }
};

/** Outside of its area a frame neither shows nor takes anything. */
const showArea = (element: HTMLElement, area: DrawnArea | undefined) => {
  element.style.visibility = area ? "visible" : "hidden";
  // The area counts all edges from the top left, but inset counts from each side: a right edge at
  // 300 in a frame 1000 wide cuts 700 off the right. With no area, 50% from every side leaves
  // nothing.
  element.style.clipPath = area
    ? `inset(${area.top}px calc(100% - ${area.right}px) calc(100% - ${area.bottom}px) ${area.left}px)`
    : "inset(50%)";

  if (!area) {
    giveBackKeyboard(element);
  }
};

export const openStrangersFrameInjectable = provide(
  openStrangersFrameInjectionToken,
  () =>
    (name, { onMessage, onScriptFailure } = {}) => {
      // Serves as the address to load, the target of posts and the origin to compare with, so it
      // has no path or trailing slash. For the name "chat", the host app.localhost becomes
      // chat.app.localhost.
      const address = location.origin.replace("//", `//${name}.`);
      const element = createElement(address);
      showArea(element, undefined);
      let waiting: unknown[] | undefined = [];

      const post = (message: unknown) => {
        if (waiting) {
          waiting.push(message);
        } else {
          element.contentWindow?.postMessage(message, address);
        }
      };

      const receive = ({ source, origin, data }: MessageEvent) => {
        if (source !== element.contentWindow || origin !== address) {
          return;
        }

        if (!isFrameReport(data)) {
          onMessage?.(data);
        } else if (data.strangersFrame === "drawn") {
          showArea(element, data.area);
        } else if (data.strangersFrame === "script-failed") {
          onScriptFailure?.();
        } else {
          const messages = waiting ?? [];
          // Cleared before the posting, as post would otherwise put each message back into the
          // queue. A second "listening" finds no queue and sends nothing again.
          waiting = undefined;
          messages.forEach(post);
        }
      };

      window.addEventListener("message", receive);
      document.body.append(element);

      return {
        post,
        close: () => {
          window.removeEventListener("message", receive);
          // Comes before the removal, because an element that has left the document is no longer
          // the active one.
          giveBackKeyboard(element);
          element.remove();
        },
      };
    },
);
