/*
 * Carries an upgraded connection between a client and the cluster. `ask` sends the request on and
 * settles with what comes first: an upgrade, a plain response or an error. After an upgrade the
 * two sockets are joined. A refusal or failure is written to the client as HTTP text by hand,
 * since there is only its raw socket to answer on.
 */
import type { ClientRequest, IncomingMessage } from "node:http";
import { type Duplex, pipeline } from "node:stream";
import { chunk } from "es-toolkit";
import { joinConnections } from "#core/utilities/main/join-connections.ts";
import type { Access, AccessFinder } from "./access.ts";
import { toFailure } from "./failures.ts";
import { askWithFreshCredentials, openRequest, ownHeaders } from "./requests.ts";
import { tell } from "./tell.ts";

type Answer = {
  readonly head: IncomingMessage;
  /** Missing when the cluster refuses. */
  readonly other?: Duplex;
  readonly firstBytes?: Buffer;
};

/** Exec, attach and port forwards: after the first answer, the connection is between the two ends alone. */
export const connect = async (
  finder: AccessFinder,
  request: IncomingMessage,
  socket: Duplex,
  firstBytes: Buffer,
  path: string,
): Promise<void> => {
  let access: Access | undefined;
  let outgoing: ClientRequest | undefined;
  // Without a listener, an error on this socket would end the process.
  socket.on("error", () => {});
  // Looks `outgoing` up only on closing, so it ends the latest request that `ask` has made.
  socket.once("close", () => outgoing?.destroy());

  const ask = (by: Access): Promise<Answer> => {
    access = by;
    const { promise, resolve, reject } = Promise.withResolvers<Answer>();
    outgoing = openRequest(by, request, path, {
      connection: "Upgrade",
      upgrade: request.headers.upgrade ?? "",
    });
    outgoing.once("upgrade", (head, other, bytes) => resolve({ head, other, firstBytes: bytes }));
    outgoing.once("response", (head) => resolve({ head }));
    outgoing.on("error", reject);
    outgoing.end();

    return promise;
  };

  try {
    const answer = await askWithFreshCredentials(finder, ask, true);

    if (!answer.other) {
      socket.write(describeHead(answer.head, ownHeaders, ["Connection: close"]));
      pipeline(answer.head, socket, () => {});
      return;
    }

    socket.write(describeHead(answer.head));
    // Both sides may have sent bytes along with their heads. These have been read already, so they
    // must go ahead of what the joined sockets carry.
    socket.write(answer.firstBytes ?? "");
    answer.other.write(firstBytes);
    joinConnections(socket, answer.other);
  } catch (error) {
    const failure = toFailure(error, access);
    tell(failure.message);
    socket.end(
      [
        `HTTP/1.1 ${failure.code} Failure`,
        "Content-Type: application/json",
        "Connection: close",
        "",
        failure.describe(),
      ].join("\r\n"),
    );
  }
};

const describeHead = (
  { statusCode, statusMessage, rawHeaders }: IncomingMessage,
  leftOut: readonly string[] = [],
  further: readonly string[] = [],
) => {
  // Names and values alternate in `rawHeaders`: `A`, `1`, `B`, `2` become `A: 1` and `B: 2`, and
  // repeated headers stay separate.
  const lines = chunk(rawHeaders, 2)
    .filter(([name = ""]) => !leftOut.includes(name.toLowerCase()))
    .map((header) => header.join(": "));

  return [`HTTP/1.1 ${statusCode} ${statusMessage}`, ...lines, ...further, "", ""].join("\r\n");
};
