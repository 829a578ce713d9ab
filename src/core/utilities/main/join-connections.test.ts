/*
 * Tests `joinConnections` between a real local TCP connection on the server side and an in-memory
 * pair on the client side. Each test holds the two outer ends and checks what arrives at one after
 * the other has left.
 */
import { once } from "node:events";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { duplexPair } from "node:stream";
import { buffer } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { expect, it, onTestFinished } from "vitest";
import { joinConnections } from "./join-connections.ts";

const open = async () => {
  const listener = createServer();
  // Port 0 lets the system pick a free one.
  await once(listener.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void listener.close());
  const connection = connect((listener.address() as AddressInfo).port, "127.0.0.1");
  const [server] = (await once(listener, "connection")) as [Socket];
  const [client, clientHere] = duplexPair();
  joinConnections(clientHere, connection);

  return { client, server };
};

it("passes on all that the server has sent, though the client reads late and goes on writing", async () => {
  const { client, server } = await open();
  // No more than has left by then.
  const sent = Buffer.alloc(120_000, "all of it ");
  // Resuming discards what the client writes. The callback destroys the socket only once the data
  // has been handed over.
  server.resume().write(sent, () => server.destroy());
  await once(server, "close");

  for (let count = 0; count < 5; count += 1) {
    // These writes go to a server that has already gone, while its data still waits unread.
    client.write("Are you there?");
    await setTimeout(10);
  }

  expect((await buffer(client)).equals(sent)).toBe(true);
});

it("tells the server when the client has left", async () => {
  const { client, server } = await open();
  client.end("Farewell");

  expect((await buffer(server)).toString()).toBe("Farewell");
});
