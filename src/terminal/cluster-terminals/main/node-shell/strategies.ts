import type { Container } from "kubernetes-types/core/v1.d.ts";
import {
  defaultNodeShellImage,
  defaultWindowsNodeShellImage,
} from "#kube/clusters/preferences/contracts.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import { bestShell } from "../container-shell.ts";

/** After which an abandoned pod ends by itself, in seconds. */
export const longestLife = 14_000;

/** How one gets from a pod onto its node. */
export type NodeShellStrategy = {
  readonly matches: (node: Node) => boolean;
  readonly defaultImage: string;
  /** What keeps the pod there. */
  readonly command: Pick<Container, "command" | "args">;
  readonly connectCommand: readonly string[];
};

const bottlerocket: NodeShellStrategy = {
  // Such a node says of itself that it runs Linux, too.
  matches: (node) => node.isBottlerocketNode(),
  defaultImage: defaultNodeShellImage,
  command: { command: ["sleep"], args: [String(longestLife)] },
  connectCommand: [
    "sh",
    "-c",
    // Its own shell enters the host from a container that the host trusts.
    'exec nsenter -t 1 -a -r -w "$@"',
    "node-shell",
    "/bin/sh",
  ],
};

const windows: NodeShellStrategy = {
  matches: (node) => node.getOperatingSystem() === "windows",
  defaultImage: defaultWindowsNodeShellImage,
  command: { command: ["cmd"], args: ["/c", "ping", "-t", "localhost", ">", "NUL"] },
  connectCommand: ["powershell"],
};

const linux: NodeShellStrategy = {
  matches: (node) => node.getOperatingSystem() === "linux",
  defaultImage: defaultNodeShellImage,
  // It sleeps in the namespaces of the node's first process, so shells beside it are there, too.
  command: {
    command: ["nsenter"],
    args: ["-t", "1", "-m", "-u", "-i", "-n", "sleep", String(longestLife)],
  },
  connectCommand: bestShell,
};

export const selectNodeShellStrategy = (
  node: Node | undefined,
): { readonly strategy: NodeShellStrategy; readonly matched: boolean } => {
  const strategy = node && [bottlerocket, windows, linux].find(({ matches }) => matches(node));

  return { strategy: strategy ?? linux, matched: strategy !== undefined };
};
