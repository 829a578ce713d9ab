import { connectionEnded, type Peer } from "../../connection/peer.ts";
import type { Events } from "../../events.ts";
import type { WindowEvents } from "./desktop-window.ts";

const noPage = async (): Promise<never> => {
  throw connectionEnded("The window shows no page that could answer");
};

/** Where the pages of a window come and go. To the rest of main they are one page, which may be away. */
export const createPageSeat = (emit: Events<WindowEvents>["emit"]) => {
  let connected: Peer | undefined;

  const page: Peer = {
    send: (name, message) => connected?.send(name, message),
    sendEncoded: (message) => connected?.sendEncoded(message),
    request: (name, request) => connected?.request(name, request) ?? noPage(),
    stream: (name, request) =>
      connected?.stream(name, request) ?? { [Symbol.asyncIterator]: () => ({ next: noPage }) },
  };

  return {
    page,
    isTaken: () => connected !== undefined,
    /** Gives what to do when the page has gone. */
    take: (next: Peer) => {
      connected = next;
      emit("pageConnected", next);

      return () => {
        // The next page may have come before this one is gone.
        if (connected === next) {
          connected = undefined;
        }

        emit("pageGone", next);
      };
    },
  };
};
