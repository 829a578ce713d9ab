import type { Agent } from "node:http";
import type { Duplex } from "node:stream";
import { createWebSocketStream, WebSocket } from "ws";

export type CreateWebSocket = (
  address: string,
  options: {
    readonly headers: Readonly<Record<string, string>>;
    /** In milliseconds. */
    readonly handshakeTimeout?: number;
  },
) => WebSocket;

/** Web sockets that go the way of the user's proxies. */
export const getCreateWebSocket =
  (agent: Agent): CreateWebSocket =>
  (address, options) =>
    // Encrypted bytes can't be compressed.
    new WebSocket(address, { ...options, agent, perMessageDeflate: false });

export type CreateWebSocketDuplex = (socket: WebSocket) => Duplex;

/** An open web socket as a stream, each of whose chunks is one message. */
export const createWebSocketDuplex: CreateWebSocketDuplex = (socket) =>
  createWebSocketStream(socket, { readableObjectMode: true, readableHighWaterMark: 4 });

/** "https://relay.example/eu" and "/client/connect" make "wss://relay.example/eu/client/connect". */
export const toWebSocketAddress = (server: string, path: string): string =>
  `${server.replace(/^http/i, "ws").replace(/\/+$/, "")}${path}`;
