import type { Duplex } from "node:stream";

/**
 * Lets a client and a server talk over two connections, for as long as both stay. All that the server sent before it
 * left still arrives, however slowly the client reads.
 */
export const joinConnections = (client: Duplex, server: Duplex): void => {
  readThoughNobodyListens(server);
  client.on("error", () => {});
  server.on("error", () => {});
  client.once("close", () => server.destroy());
  server.once("close", () => {
    client.end();
    // Closing a connection with something unread throws away what is still on its way to the client.
    client.unpipe(server).resume();
  });
  server.pipe(client).pipe(server);
};

/** A write to somebody who has left fails, and would end the connection with all that he sent before. */
const readThoughNobodyListens = (connection: Duplex) => {
  const write = connection._write.bind(connection);
  let listens = true;

  connection._write = (chunk, encoding, callback) => {
    if (listens) {
      write(chunk, encoding, (error) => {
        listens = !error;
        callback();
      });
    } else {
      callback();
    }
  };
  // Several chunks at once would take another way.
  Object.assign(connection, { _writev: undefined });
};
