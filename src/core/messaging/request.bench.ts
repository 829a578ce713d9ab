/*
 * Measures two things over real web sockets on this machine: the round trip of a request from a
 * window's container to main's, next to a bare socket that echoes text, and the sending of many
 * small frames, together or one by one. Client and server share one process, so the times hold the
 * work of both ends.
 */
import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { test } from "vitest";
import { type RawData, WebSocket, WebSocketServer } from "ws";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import { createPeer, encodeMessage } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { sendTogether } from "#desktop/main/pages/page-connections.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import {
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "./contracts.ts";
import { messagingFeatureForMain } from "./main/feature.ts";
import { messagingFeatureForRenderer } from "./page/feature.ts";

const pod = { apiVersion: "v1", kind: "Pod", metadata: { name: "web-1", namespace: "default" } };
const echoChannel = getRequestChannel<typeof pod, typeof pod>("echo");

/** Gives a socket to a server that treats each connection as told. */
const connect = async (serve: (socket: WebSocket) => void) => {
  // Port 0 lets the system choose a free one, which is read from the server once it listens.
  // Compression is off, so its cost stays out of the times.
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1", perMessageDeflate: false });
  server.on("connection", serve);
  await once(server, "listening");
  const socket = new WebSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`);
  await once(socket, "open");

  return {
    socket,
    close: () => {
      socket.terminate();
      server.close();
    },
  };
};

test("a request to main and back: at most 3 times a bare web socket", async ({ bench }) => {
  const bare = await connect((socket) => socket.on("message", (bytes) => socket.send(bytes)));

  const services = createServices<DesktopWindow>();
  const main = createContainer("main");
  registerFeature(main, messagingFeatureForMain);
  // Only `services` is there, which is enough for answering requests; sending a message from main
  // would need the windows.
  main.register(
    provide(desktopInjectionToken, () => ({ services }) as unknown as Desktop),
    getRequestChannelListenerInjectable({ channel: echoChannel, getHandler: () => (it) => it }),
  );
  await main.inject(startApplicationInjectionToken)();

  const joined = await connect((socket) => {
    const page = createPeer({
      services,
      // The echo handler never looks at who asks.
      sender: () => undefined as never,
      transmit: (bytes) => socket.send(bytes),
    });
    socket.on("message", (bytes: Buffer) => page.receive(bytes));
  });
  // The window's end: what it sends goes through the socket to `page`, whose services hold the
  // listener, and the answer comes back the same way.
  const toMain = createPeer({
    services: createServices<undefined>(),
    sender: () => undefined,
    transmit: (bytes) => joined.socket.send(bytes),
  });
  joined.socket.on("message", (bytes: Buffer) => toMain.receive(bytes));

  const window = createContainer("window");
  registerFeature(window, messagingFeatureForRenderer);
  window.register(provide(mainProcessInjectionToken, () => toMain as unknown as MainProcess));
  const request = window.inject(requestFromChannelInjectionToken);

  // Made once, so the bare side is measured without any encoding or parsing.
  const text = JSON.stringify(pod);

  await bench.compare(
    bench("request", async () => {
      await request(echoChannel, pod);
    }),
    bench("bare web socket", async () => {
      // `once` drops the listener with its answer, so none pile up over the rounds.
      const answer = new Promise<RawData>((resolve) => bare.socket.once("message", resolve));
      bare.socket.send(text);
      await answer;
    }),
  );

  bare.close();
  joined.close();
});

test("30,000 small messages, sent within one turn", async ({ bench }) => {
  const count = 30_000;
  // Encoded ahead, so the cost of encoding is in neither time.
  const frame = encodeMessage("line", { pod: "web-1", line: "GET / 200" });

  // One round opens a connection, has the server send when told to begin, and resolves when all
  // bytes are in. Opening counts for both sides alike.
  const receive = (send: (socket: WebSocket) => void) =>
    new Promise<void>((resolve) => {
      void connect((socket) => socket.once("message", () => send(socket))).then(
        ({ socket, close }) => {
          let received = 0;
          // The listener is added in the same turn, before any reply can be handled, so no frame
          // is missed.
          socket.send("begin");
          socket.on("message", (bytes: Buffer) => {
            // Bytes are counted and not messages, since frames sent together may arrive as one.
            // This needs the joining to add no bytes of its own.
            received += bytes.length;

            if (received === count * frame.length) {
              close();
              resolve();
            }
          });
        },
      );
    });

  await bench.compare(
    bench("as main sends them", () =>
      receive((socket) => {
        const send = sendTogether(socket);

        for (let sent = 0; sent < count; sent += 1) {
          send(frame);
        }
      }),
    ),
    bench("each by itself", () =>
      receive((socket) => {
        for (let sent = 0; sent < count; sent += 1) {
          socket.send(frame);
        }
      }),
    ),
  );
});
