import { createServer } from "node:https";
import type { AddressInfo } from "node:net";
import { createInterface } from "node:readline";
import { createAccessFinder } from "./access.ts";
import { connect } from "./connect.ts";
import { endLostConnections } from "./connections.ts";
import { forward } from "./forward.ts";

// Reaches one cluster as the user, for the application that started it. It alone reads the credentials.

const take = (name: string) => {
  const value = process.env[name];
  // Not for the programs that give credentials.
  delete process.env[name];

  if (!value) {
    throw new Error(`Ostrel starts this program by itself: ${name} is missing`);
  }

  return value;
};

const prefix = take("API_PREFIX");
const key = take("PROXY_KEY");
const cert = take("PROXY_CERT");
const contextName = take("KUBECONFIG_CONTEXT");
const folderForLocks = take("FOLDER_FOR_LOCKS");
const kubeconfig = process.env.KUBECONFIG ?? "";

let kubeconfigs: readonly string[] = [];

const finder = createAccessFinder({
  kubeconfig,
  contextName,
  folderForLocks,
  getKubeconfigs: () => kubeconfigs,
});

/** Who does not know the prefix has not been sent by the application. */
const findPath = (address = "") =>
  address.startsWith(`${prefix}/`) ? address.slice(prefix.length) : undefined;

const server = createServer({ key, cert, noDelay: true }, (request, response) => {
  const path = findPath(request.url);

  if (path) {
    void forward(finder, request, response, path);
  } else {
    response.writeHead(404).end();
  }
});

server.on("upgrade", (request, socket, head) => {
  const path = findPath(request.url);

  if (path) {
    void connect(finder, request, socket, head, path);
  } else {
    socket.end("HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n");
  }
});

// Watches and followed logs end when one of their ends does, and not before.
server.requestTimeout = 0;
server.keepAliveTimeout = 120_000;

server.listen(0, "127.0.0.1", () => {
  process.stdout.write(`Listening on 127.0.0.1:${(server.address() as AddressInfo).port}\n`);
});

endLostConnections();

// The application tells by it which kubeconfigs it knows, and holds the other end of it, however it ends.
createInterface(process.stdin)
  .on("line", (line) => {
    kubeconfigs = JSON.parse(line);
  })
  .on("close", () => process.exit());
process.once("SIGTERM", () => process.exit());
// It may have gone first.
process.stdout.on("error", () => {});
process.stderr.on("error", () => {});
