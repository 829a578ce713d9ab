import { isPlainObject } from "es-toolkit";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import {
  type HelmReleaseRevision,
  type ListedHelmRelease,
  listHelmReleasesChannel,
  type ResourceOfRelease,
} from "../contracts.ts";
import { describeHelmReleaseInjectable, releaseHistory, releaseValues } from "../operations.ts";

type ReleaseOfHelm = Omit<ListedHelmRelease, "revision" | "appVersion"> & {
  readonly revision: string;
  readonly app_version: string;
};

export const listHelmReleasesListener = getRequestChannelListenerInjectable({
  channel: listHelmReleasesChannel,
  getHandler: (di) => {
    const runHelm = di.inject(runHelmInjectionToken);

    return async ({ clusterId, namespace }) => {
      const where = namespace ? ["--namespace", toArgument(namespace)] : ["--all-namespaces"];
      const output = await runHelm({
        clusterId,
        // Those that are being installed or deleted, too, and however many there are.
        args: ["list", "--all", "--max", "0", "--output", "json", ...where],
      });

      return (JSON.parse(output) as readonly ReleaseOfHelm[]).map(
        ({ revision, app_version, ...release }) => ({
          ...release,
          revision: Number(revision),
          appVersion: app_version,
        }),
      );
    };
  },
});

const getResources = (manifest: string): readonly ResourceOfRelease[] =>
  unwrapResult(yaml.parseAll(manifest))
    .filter((document) => isPlainObject(document))
    .map(({ apiVersion, kind, metadata: { name, namespace } = {} }) => ({
      apiVersion,
      kind,
      metadata: { name, namespace },
    }));

export const describeHelmReleaseImplementation = implement(describeHelmReleaseInjectable, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);
  const getHistory = di.inject(releaseHistory.work);

  return async (clusterId, { name, namespace }) => {
    const [output, history] = await Promise.all([
      runHelm({
        clusterId,
        args: [
          "status",
          toArgument(name),
          "--namespace",
          toArgument(namespace),
          "--output",
          "json",
        ],
      }),
      getHistory(clusterId, name, namespace),
    ]);
    const { info, manifest, version } = JSON.parse(output);
    const shown = history.find((some) => some.revision === version);

    if (!shown) {
      throw new Error(`The cluster has no Helm release "${name}" in the namespace "${namespace}".`);
    }

    const { revision, updated, status, chart, app_version } = shown;

    return {
      release: { name, namespace, revision, updated, status, chart, appVersion: app_version },
      details: { info: { notes: info.notes }, resources: getResources(manifest) },
    };
  };
});

export const releaseValuesImplementation = implement(releaseValues.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, name, namespace, all) => {
    const output = await runHelm({
      clusterId,
      args: [
        "get",
        "values",
        toArgument(name),
        ...(all ? ["--all"] : []),
        "--namespace",
        toArgument(namespace),
        "--output",
        "yaml",
      ],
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
      args: ["history", toArgument(name), "--namespace", toArgument(namespace), "--output", "json"],
    });

    return JSON.parse(output) as readonly HelmReleaseRevision[];
  };
});
