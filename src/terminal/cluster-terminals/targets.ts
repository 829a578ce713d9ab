import type { NodeTerminal, PodTerminal } from "./contracts.ts";

/** The target of a shell that is not on this computer. */
export type ResourceShellArgs = PodTerminal | NodeTerminal;

type Query = { readonly get: (name: string) => string | undefined };

/** Reads from the address of a web socket what the terminal is for: nothing for this computer. */
export const readTarget = (query: Query): ResourceShellArgs | undefined => {
  const read = (name: string) => {
    const value = query.get(name);

    if (!value) {
      throw new Error(`The terminal does not say its ${name}`);
    }

    return value;
  };

  switch (query.get("type")) {
    case "pod":
      return {
        kind: "pod",
        podName: read("podName"),
        namespace: read("namespace"),
        containerName: read("containerName"),
        kubectlCmd: query.get("kubectlCmd") === "attach" ? "attach" : "exec",
      };
    case "node":
      return { kind: "node", nodeName: read("node") };
    default:
      return undefined;
  }
};

/** The query that `readTarget` reads. */
export const toQuery = (
  target: { readonly kind: "local" } | ResourceShellArgs,
): Readonly<Record<string, string>> => {
  switch (target.kind) {
    case "pod": {
      const { podName, namespace, containerName, kubectlCmd } = target;

      return { type: "pod", podName, namespace, containerName, kubectlCmd };
    }
    case "node":
      return { type: "node", node: target.nodeName };
    default:
      return {};
  }
};
