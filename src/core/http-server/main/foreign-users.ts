import { readFile } from "node:fs/promises";
import type { Socket } from "node:net";

type Connection = {
  readonly localPort: number;
  readonly remotePort: number;
  readonly state: string;
  readonly userId: number;
};

const established = "01";
const listening = "0A";

const toPort = (address = "") => Number.parseInt(address.slice(address.lastIndexOf(":") + 1), 16);

const readConnections = async (path: string): Promise<readonly Connection[]> => {
  const text = await readFile(path, "utf8").catch(() => "");

  return text
    .split("\n")
    .slice(1)
    .map((line) => {
      const [, local, remote, state = "", , , , userId] = line.trim().split(/\s+/);

      return {
        localPort: toPort(local),
        remotePort: toPort(remote),
        state,
        userId: Number(userId),
      };
    });
};

/**
 * Whether a connection within this computer comes from another of its users. They can read in the list of processes
 * which address the browser was given, and use it before the user does. Only Linux tells whose a connection is. The
 * administrator may do everything anyway.
 */
export const isFromAnotherUser = async ({ localPort, remotePort }: Socket): Promise<boolean> => {
  const connections = (
    await Promise.all(["/proc/net/tcp", "/proc/net/tcp6"].map(readConnections))
  ).flat();

  if (!connections.some((each) => each.localPort === localPort && each.state === listening)) {
    return false;
  }

  // Only the ports are compared: an address of IPv4 can be written as one of IPv6.
  const findBetween = (local?: number, remote?: number) =>
    connections.filter((each) => each.localPort === local && each.remotePort === remote);
  const isOpen = findBetween(localPort, remotePort).some(({ state }) => state === established);
  const isForeign = findBetween(remotePort, localPort).some(
    ({ userId }) => ![0, process.getuid?.()].includes(userId),
  );

  // Nobody can tell any more whose it was, once the other side has closed it. No browser does so before the answer.
  return !isOpen || isForeign;
};
