import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import { type HelmReleaseUpdate, refusalOfLocalChartLocation } from "../contracts.ts";
import {
  chartInstallation,
  releaseDeletion,
  releaseRollback,
  releaseUpdate,
} from "../operations.ts";

const getChartArgs = (data: HelmReleaseUpdate) => {
  if (data.localChartPath !== undefined) {
    const refusal = refusalOfLocalChartLocation(data.localChartPath);

    if (refusal) {
      throw new Error(refusal);
    }

    return [data.localChartPath];
  }

  return [toArgument(`${data.repo}/${data.chart}`), "--version", toArgument(data.version)];
};

/** Helm reads the values from its input: passwords among them are then in no file and no list of processes. */
const valuesFromInput = ["--values", "-"];

export const updateHelmRelease = implement(releaseUpdate.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);
  const logDebug = di.inject(logDebugInjectionToken);

  return async (clusterId, name, namespace, data) => {
    const chartArgs = getChartArgs(data);
    logDebug(`[HELM]: upgrading "${name}" in "${namespace}" with ${chartArgs.join(" ")}`);

    await runHelm({
      clusterId,
      namespace,
      args: ["upgrade", toArgument(name), ...chartArgs, ...valuesFromInput],
      input: data.values,
    });
  };
});

export const chartInstallationImplementation = implement(chartInstallation.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, { name, namespace, values, ...chart }) => {
    const output = await runHelm({
      clusterId,
      namespace,
      args: [
        "install",
        ...(name ? [toArgument(name)] : []),
        ...getChartArgs({ ...chart, values }),
        ...(name ? [] : ["--generate-name"]),
        ...valuesFromInput,
        "--output",
        "json",
      ],
      input: values,
    });
    const release = JSON.parse(output);

    return { name: release.name, namespace: release.namespace, notes: release.info.notes ?? "" };
  };
});

export const releaseRollbackImplementation = implement(releaseRollback.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, name, namespace, revision) => {
    await runHelm({
      clusterId,
      namespace,
      args: ["rollback", toArgument(name), toArgument(String(revision))],
    });
  };
});

export const releaseDeletionImplementation = implement(releaseDeletion.work, (di) => {
  const runHelm = di.inject(runHelmInjectionToken);

  return async (clusterId, { name, namespace }) => {
    await runHelm({
      clusterId,
      namespace,
      args: ["uninstall", toArgument(name)],
    });
  };
});
