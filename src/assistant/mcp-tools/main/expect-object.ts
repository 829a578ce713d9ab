import { make } from "#core/container/injectable.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import { ensureConnectedInjectable } from "./call-clusters.ts";

/** An object that a tool is to show, or its kind alone. */
export type ExpectedObject = {
  readonly resourceType: string;
  readonly name?: string | undefined;
  readonly namespace?: string | undefined;
  readonly container?: string | undefined;
};

const fields = ["containers", "initContainers", "ephemeralContainers"]
  .map((field) => `{" "}{.spec.${field}[*].name}`)
  .join("");

const unknownType = /the server doesn't have a resource type .*/;

/** Rejects, in the server's words, where a cluster has no such object: the user would be shown nothing. */
export const expectObjectInjectable = make(
  "expect-object-for-mcp-tool",
  (di) =>
    async (
      clusterId: string,
      { resourceType, name, namespace, container }: ExpectedObject,
      signal: AbortSignal,
    ): Promise<void> => {
      await di.inject(ensureConnectedInjectable)(clusterId);
      const execKubectl = await di.inject(execKubectlForClusterInjectionToken, clusterId);
      const options = [
        `--output=jsonpath={.metadata.namespace}${container ? fields : ""}`,
        ...(namespace ? [`--namespace=${namespace}`] : []),
      ];
      const get = (...args: readonly string[]) =>
        execKubectl({ args: ["get", ...args], options: { signal } });

      if (name === undefined) {
        // Whoever may not read objects of the kind still gets to its list, which says so.
        await get("--ignore-not-found", ...options, "--", resourceType, "any").catch((error) => {
          const [reason] = unknownType.exec(String(error)) ?? [];

          if (reason) {
            throw new Error(reason);
          }
        });

        return;
      }

      const [foundIn, ...containers] = (await get(...options, "--", resourceType, name)).split(" ");

      if (foundIn && !namespace) {
        throw new Error(`Give the namespace of ${resourceType}/${name}.`);
      }

      if (container && !containers.includes(container)) {
        throw new Error(
          `The pod "${name}" has no container "${container}", but ${containers.filter(Boolean).join(", ")}.`,
        );
      }
    },
);
