import { randomBytes } from "node:crypto";
import { once } from "node:events";
import { buffer } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { type WebSocket, WebSocketServer } from "ws";
import { pageKeyHeader } from "../../connection/addresses.ts";
import { decode, encode } from "../../connection/codec.ts";
import { createPeer, type Peer } from "../../connection/peer.ts";
import type { Services } from "../../connection/services.ts";
import { type PageRequestHandler, refuseUpgrade, type UpgradeHandler } from "./page-server.ts";

export type PageConnections<Window> = {
  /**
   * Makes a key that lets the pages of one window speak with us, one page at a time, until it is
   * released. `onConnected` answers what to do when that page has gone.
   */
  readonly admit: (
    window: Window,
    onConnected: (page: Peer) => () => void,
  ) => { readonly key: string; readonly release: () => void };
  readonly connect: UpgradeHandler;
  readonly answerSynchronously: PageRequestHandler;
};

type Seat<Window> = {
  readonly window: Window;
  readonly onConnected: (page: Peer) => () => void;
  socket?: WebSocket;
};

/**
 * A message of a web socket costs far more than what a small one carries. So what is sent within one turn
 * goes together.
 */
export const sendTogether = (socket: WebSocket) => {
  let waiting: Uint8Array<ArrayBuffer>[] = [];

  const send = () => {
    const [first, ...others] = waiting;
    waiting = [];

    if (first) {
      socket.send(others.length > 0 ? Buffer.concat([first, ...others]) : first);
    }
  };

  return (bytes: Uint8Array<ArrayBuffer>) => {
    if (waiting.length === 0) {
      process.nextTick(send);
    }

    waiting.push(bytes);
  };
};

/** How long the last messages of a page that has gone may be on their way, in milliseconds. */
const timeToArrive = 5_000;

/** Waits until all is read that a page has sent before the next one took its place. */
const seeOff = async (socket: WebSocket | undefined) => {
  if (socket && socket.readyState !== socket.CLOSED) {
    const closed = once(socket, "close");
    await Promise.race([closed, setTimeout(timeToArrive, undefined, { ref: false })]);
    socket.terminate();
  }
};

export const createPageConnections = <Window>(
  services: Services<Window>,
): PageConnections<Window> => {
  const seats = new Map<string, Seat<Window>>();
  const webSockets = new WebSocketServer({
    noServer: true,
    perMessageDeflate: false,
    // A message beyond a limit, such as a large file, would end the page's connection for good.
    maxPayload: 0,
  });

  const seatPage = (seat: Seat<Window>, socket: WebSocket) => {
    seat.socket = socket;

    const page = createPeer({
      services,
      sender: () => seat.window,
      transmit: sendTogether(socket),
    });
    const onGone = seat.onConnected(page);

    socket.on("message", (bytes: Buffer) => page.receive(bytes));
    // A broken socket closes next.
    socket.on("error", () => {});
    socket.on("close", () => {
      page.end();
      onGone();
    });
  };

  return {
    admit: (window, onConnected) => {
      const key = randomBytes(32).toString("hex");
      seats.set(key, { window, onConnected });

      return {
        key,
        release: () => {
          seats.get(key)?.socket?.terminate();
          seats.delete(key);
        },
      };
    },

    connect: async (request, socket, head) => {
      const seat = seats.get(request.headers["sec-websocket-protocol"] ?? "");

      if (!seat) {
        refuseUpgrade(socket);
        return;
      }

      // It may go while it waits.
      socket.on("error", () => {});
      await seeOff(seat.socket);

      webSockets.handleUpgrade(request as never, socket, head, (webSocket) =>
        seatPage(seat, webSocket),
      );
    },

    answerSynchronously: async (request, response) => {
      const seat = seats.get(String(request.headers[pageKeyHeader]));

      if (!seat) {
        response.writeHead(401).end();
        return;
      }

      const [name, argument] = decode(await buffer(request)) as [string, unknown];
      const outcome = await services.answer(name, argument, seat.window).then(
        (value) => ({ value }),
        (error: unknown) => ({ error }),
      );
      response.end(encode(outcome));
    },
  };
};
