/*
 * Answers questions about a single release. Its description comes from the secret of its latest
 * revision, whose manifest is split into the resources it names; values and history come from
 * running helm. Nothing here changes a release, so no window is told anything.
 */
import { isPlainObject } from "es-toolkit";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import { lookupApiResourceInjectionToken } from "#kube/discovery/contracts.ts";
import type { HelmReleaseRevision, ResourceOfRelease } from "../contracts.ts";
import { describeHelmReleaseInjectable, releaseHistory, releaseValues } from "../operations.ts";
import {
  findLatestRevisionsInjectable,
  readStoredReleaseInjectable,
  toListedRelease,
} from "./stored-releases.ts";

/** The objects of a manifest. Those without a namespace are in that of the release, if their kind is in any. */
export const readResourcesInjectable = make(
  "read-resources-of-release",
  (di) => (clusterId: string, manifest: string, releaseNamespace: string) => {
    const lookup = di.inject(lookupApiResourceInjectionToken, clusterId);
    // Empty documents between separators parse to null, and are dropped here with whatever else is
    // no plain object. A manifest that does not parse makes the whole call fail.
    const objects = unwrapResult(yaml.parseAll(manifest)).filter((document) =>
      isPlainObject(document),
    );

    return Promise.all(
      objects.map(async ({ apiVersion, kind, metadata }): Promise<ResourceOfRelease> => {
        // Reversed, so that the version comes first whether or not there is a group: "apps/v1"
        // gives "v1" and "apps", while "v1" gives "v1" and an empty group, which is the core one.
        const [version = "", apiGroup = ""] = String(apiVersion).split("/").toReversed();
        const resource = await lookup({ kind, apiGroup, version });
        // A failed lookup or an unknown kind counts as not namespaced. The resource is then still
        // listed, but gets no namespace unless the manifest states one.
        const isNamespaced = resource.isOk && resource.value?.isNamespaced;

        return {
          apiVersion,
          kind,
          metadata: {
            name: metadata?.name,
            namespace: metadata?.namespace ?? (isNamespaced ? releaseNamespace : undefined),
          },
        };
      }),
    );
  },
);

export const describeHelmReleaseImplementation = implement(describeHelmReleaseInjectable, (di) => {
  const readResources = di.inject(readResourcesInjectable);

  return async (clusterId, { name, namespace }) => {
    // With both a namespace and a name there is at most one latest revision, so the first element
    // is the release or undefined.
    const [revision] = await di.inject(findLatestRevisionsInjectable, clusterId)(namespace, name);

    if (!revision) {
      throw new Error(`The cluster has no Helm release "${name}" in the namespace "${namespace}".`);
    }

    // Unlike the listing, this does not catch an unreadable release: the caller gets the error,
    // since there would be no details to show.
    const release = await di.inject(readStoredReleaseInjectable, clusterId)(revision);

    return {
      release: toListedRelease(revision, release),
      details: {
        info: { notes: release.info.notes },
        resources: await readResources(clusterId, release.manifest, namespace),
      },
    };
  };
});

export const releaseValuesImplementation = implement(releaseValues.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, name, namespace, all) => {
    // Without --all helm gives the values that the user has supplied; with it, the chart's
    // defaults are merged in.
    const output = await runHelm({
      clusterId,
      namespace,
      args: ["get", "values", toArgument(name), ...(all ? ["--all"] : []), "--output", "yaml"],
    });

    // So helm writes that there are none.
    return output.trim() === "null" ? "" : output;
  };
});

/** The latest revision comes last. */
export const releaseHistoryImplementation = implement(releaseHistory.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, name, namespace) => {
    const output = await runHelm({
      clusterId,
      namespace,
      args: ["history", toArgument(name), "--output", "json"],
    });

    // The order is as helm prints it. The cast checks nothing at run time, and output that is no
    // JSON makes the call reject.
    return JSON.parse(output) as readonly HelmReleaseRevision[];
  };
});
