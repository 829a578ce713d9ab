import { connectionPath, pageKeyHeader, synchronousRequestPath } from "../connection/addresses.ts";
import { decode, encode } from "../connection/codec.ts";
import type { MainProcess } from "../connection/main-process.ts";
import { createPeer, type Peer, type PeerTransport } from "../connection/peer.ts";
import type { Services } from "../connection/services.ts";
import { receivePageKey } from "./page-key.ts";

/**
 * With the process of a page that the user closes goes all that the browser has not taken from it yet. Cookies
 * go the same way as messages, after these, and the page waits for the browser's answer.
 */
const waitUntilMessagesAreTaken = () => {
  // Without a change, the page might know the answer by itself.
  // biome-ignore lint/suspicious/noDocumentCookie: nothing else waits while a page goes
  document.cookie = "page-goes=; max-age=0";
  void document.cookie;
};

const requestSynchronously = (key: string, name: string, request: unknown): unknown => {
  const call = new XMLHttpRequest();
  call.open("POST", synchronousRequestPath, false);
  call.setRequestHeader(pageKeyHeader, key);
  // A synchronous call cannot answer bytes, only text: this character set keeps each byte in one character.
  call.overrideMimeType("text/plain; charset=x-user-defined");
  call.send(encode([name, request]));

  const bytes = Uint8Array.from(call.responseText, (character) => character.charCodeAt(0));
  const outcome = decode(bytes) as { readonly value: unknown } | { readonly error: unknown };

  if ("error" in outcome) {
    throw outcome.error;
  }

  return outcome.value;
};

/**
 * Connects this page to the main process. To be called once, by the page's first script, before its
 * document stands: main gives out the key of the connection then, once for each document.
 */
export const connectToMain = async (services: Services<Peer>): Promise<MainProcess> => {
  const key = await receivePageKey();
  const socket = new WebSocket(`wss://${location.host}${connectionPath}`, key);
  socket.binaryType = "arraybuffer";

  const peer: Peer & PeerTransport = createPeer({
    services,
    sender: () => peer,
    transmit: (bytes) => socket.send(bytes),
  });

  socket.addEventListener("message", ({ data }) => peer.receive(new Uint8Array(data)));
  socket.addEventListener("close", () => peer.end());
  addEventListener("pagehide", waitUntilMessagesAreTaken);

  return new Promise((resolve, reject) => {
    socket.addEventListener("error", () => reject(new Error("The main process did not answer")));
    socket.addEventListener("open", () =>
      resolve({
        ...peer,
        requestSynchronously: (name, request) => requestSynchronously(key, name, request),
      }),
    );
  });
};
