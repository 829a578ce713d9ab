/*
 * Runs kubectl on manifests for one cluster. Everything passes through runKubectlInjectable, which
 * logs, sends telemetry and then executes. Above it stand two functions that apply or delete many
 * manifests at once, and the applier, which creates or patches a single object. Manifests travel
 * by standard input, and failures come back as results.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
} from "#core/telemetry/contracts.ts";
import { formatError } from "#core/utilities/errors/error-texts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { isPlainRecord } from "#kube/api/documents.ts";
import { withoutQuotedObjects } from "#kube/api/kube-status.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  kubectlApplyAllInjectionToken,
  kubectlDeleteAllInjectionToken,
  type ManifestsRequest,
  resourceApplierInjectionToken,
} from "./contracts.ts";

export const runKubectlInjectable = getInjectable({
  id: "run-kubectl-on-manifests",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const logInfo = di.inject(logInfoInjectionToken);

    return withTryForResult(
      async (args: readonly string[], { name, action, input }: TelemetryName & Input) => {
        // What follows may be a patch with the values of a secret.
        logInfo("[RESOURCE-APPLIER] running kubectl", { args: args.slice(0, 3) });
        const [sendEvent] = await Promise.all(di.injectMany(sendTelemetryEventInjectionToken));
        sendEvent?.({ name, action, userInteraction: false });
        // Injected within the wrapped function, so that a failure to get hold of kubectl also
        // becomes an error result instead of an exception.
        const execKubectl = await di.inject(execKubectlForClusterInjectionToken, clusterId);

        return execKubectl({ args, input });
      },
    );
  },
});

type TelemetryName = Pick<TelemetryEvent, "name" | "action">;
type Input = { readonly input?: string };

const getInjectableForAll = (
  injectionToken: typeof kubectlApplyAllInjectionToken,
  verb: "apply" | "delete",
  usualArgs: readonly string[] = [],
) =>
  getInjectable({
    id: injectionToken.id,
    injectionToken,
    // Extra arguments replace the usual ones and don't add to them. Apply without any runs "apply
    // -o json -f -"; with "-l" and "a=b" it runs "apply -l a=b -f -", without JSON output.
    instantiate:
      (di) =>
      async ({ clusterId, resources, extraArgs = usualArgs }: ManifestsRequest) => {
        // The separator makes one stream of several YAML documents, which kubectl reads in a
        // single run because of "-f -".
        const outcome = await di.inject(runKubectlInjectable, clusterId)(
          [verb, ...extraArgs, "-f", "-"],
          { name: "cluster", action: injectionToken.id, input: resources.join("\n---\n") },
        );

        // The contract promises an error in the form of text, so the Error is formatted here, and
        // passed through withoutQuotedObjects before a caller sees it.
        return result.mapError(
          (error: unknown) =>
            `Failed to ${verb} resources: ${withoutQuotedObjects(formatError(error as Error))}`,
        )(outcome);
      },
  });

export const kubectlApplyAllInjectable = getInjectableForAll(
  kubectlApplyAllInjectionToken,
  "apply",
  ["-o", "json"],
);

export const kubectlDeleteAllInjectable = getInjectableForAll(
  kubectlDeleteAllInjectionToken,
  "delete",
);

export const resourceApplierInjectable = getInjectable({
  id: "resource-applier",
  injectionToken: resourceApplierInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const run = di.inject(runKubectlInjectable, clusterId);

    return {
      create: async (manifest) => {
        // Text that can't be parsed, or an object that can't be written as YAML, skips the run and
        // is returned as the error.
        const object = result.map(yaml.parse(manifest), withoutServerFields);
        const cleaned = result.andThen(yaml.stringify)(object);

        // Never by way of a file: the object may be a Secret.
        return cleaned.isOk
          ? run(["apply", "-o", "json", "-f", "-"], {
              name: "resource",
              action: "apply",
              input: cleaned.value,
            })
          : cleaned;
      },

      patch: async ({ kind, name, namespace }, operations) => {
        // Kind and name are bare arguments, so a leading "-" would turn them into options. The
        // namespace needs no such test, because it follows "--namespace" and is read as its value.
        if ([kind, name].some((text) => text.startsWith("-"))) {
          return result.error(new Error(`kubectl would take "${kind} ${name}" for an option`));
        }

        // Without a namespace, kubectl falls back to the one its kubeconfig context sets.
        const place = namespace ? ["--namespace", namespace] : [];
        const patch = ["--type", "json", "--patch", JSON.stringify(operations)];

        // Verb, kind and name have to stay in front: the log shows the first three arguments, and
        // the patch after them may hold secret values.
        return run(["patch", kind, name, ...place, ...patch, "-o", "json"], {
          name: "resource",
          action: "patch",
        });
      },
    };
  },
});

/** A manifest that was copied from a cluster holds what only the server sets. */
const withoutServerFields = (object: unknown) => {
  if (!isPlainRecord(object)) {
    return object;
  }

  // The clone keeps the deletions below away from the object that was passed in, whose metadata
  // would otherwise be shared.
  const { status: _, ...cleaned } = structuredClone(object) as KubeManifest;
  // A resourceVersion that is sent along ties the change to that state of the object, so an old
  // copy would be refused as a conflict.
  delete cleaned.metadata?.resourceVersion;
  delete cleaned.metadata?.annotations?.["kubectl.kubernetes.io/last-applied-configuration"];

  return cleaned;
};

/**
 * Names only the fields that are taken out. Everything else in a manifest passes through
 * untouched, though the type doesn't mention it.
 */
type KubeManifest = {
  status?: unknown;
  metadata?: { resourceVersion?: string; annotations?: Record<string, string> };
};
