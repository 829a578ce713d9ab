/*
 * Installs, upgrades, rolls back and uninstalls releases by running helm. The four implementations
 * build an argument list and hand it to one shared runner, which tells the windows which cluster
 * is concerned once helm has ended. Chart arguments are worked out before that runner is called,
 * so a refused chart neither starts helm nor causes a message. Values go to helm's input and not
 * among its arguments.
 */
import { make } from "#core/container/injectable.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { refusalOfLocalChartLocation } from "#helm/charts/contracts.ts";
import { getChartArgumentsInjectionToken } from "#helm/charts/main/contracts.ts";
import { type HelmRun, runHelmInjectionToken, toArgument } from "#helm/program/main/contracts.ts";
import { type HelmReleaseUpdate, helmReleasesChangedChannel } from "../contracts.ts";
import {
  chartInstallation,
  releaseDeletion,
  releaseRollback,
  releaseUpdate,
} from "../operations.ts";

/**
 * Gives the arguments that tell helm which chart to use. A local path becomes the sole one after
 * its check, while other charts are left to the charts feature. The comparison is with undefined,
 * so an empty path is checked as a local one too.
 */
export const getChartArgsInjectable = make("get-chart-args-of-update", (di) => {
  const getChartArguments = di.inject(getChartArgumentsInjectionToken);

  return async (data: HelmReleaseUpdate) => {
    if (data.localChartPath === undefined) {
      return getChartArguments(data);
    }

    const refusal = refusalOfLocalChartLocation(data.localChartPath);

    if (refusal) {
      throw new Error(refusal);
    }

    return [data.localChartPath];
  };
});

/** Runs helm, and tells all windows that releases may be others now. A change that failed leaves its trace, too. */
export const changeByHelmInjectable = make("change-releases-by-helm", (di) => {
  const runHelm = di.inject(runHelmInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  return async (run: HelmRun & { readonly clusterId: string }) => {
    try {
      // The await is needed: without it the finally block would run while helm is still at work,
      // and windows would be told before anything had changed.
      return await runHelm(run);
    } finally {
      sendMessage(helmReleasesChangedChannel, run.clusterId);
    }
  };
});

/** Helm reads the values from its input: passwords among them are then in no file and no list of processes. */
const valuesFromInput = ["--values", "-"];

export const updateHelmRelease = implement(releaseUpdate.work, (di) => {
  const changeByHelm = di.inject(changeByHelmInjectable);
  const getChartArgs = di.inject(getChartArgsInjectable);
  const logDebug = di.inject(logDebugInjectionToken);

  return async (clusterId, name, namespace, data) => {
    const chartArgs = await getChartArgs(data);
    // The values stay out of this line, as they may hold passwords.
    logDebug(`[HELM]: upgrading "${name}" in "${namespace}" with ${chartArgs.join(" ")}`);

    await changeByHelm({
      clusterId,
      namespace,
      args: ["upgrade", toArgument(name), ...chartArgs, ...valuesFromInput],
      input: data.values,
    });
  };
});

export const chartInstallationImplementation = implement(chartInstallation.work, (di) => {
  const changeByHelm = di.inject(changeByHelmInjectable);
  const getChartArguments = di.inject(getChartArgumentsInjectionToken);

  return async (clusterId, { name, namespace, values, ...chart }) => {
    // With the name "web" the arguments begin with install and web, then the chart. An empty or
    // undefined name puts --generate-name after the chart instead, and the JSON output is then how
    // the caller learns what helm has chosen.
    const output = await changeByHelm({
      clusterId,
      namespace,
      args: [
        "install",
        ...(name ? [toArgument(name)] : []),
        ...(await getChartArguments(chart)),
        ...(name ? [] : ["--generate-name"]),
        ...valuesFromInput,
        "--output",
        "json",
      ],
      input: values,
    });
    const release = JSON.parse(output);

    // Name and namespace are taken from helm's answer and not from the request, which may have had
    // no name. A release without notes gives an empty text.
    return { name: release.name, namespace: release.namespace, notes: release.info.notes ?? "" };
  };
});

export const releaseRollbackImplementation = implement(releaseRollback.work, (di) => {
  const changeByHelm = di.inject(changeByHelmInjectable);

  return async (clusterId, name, namespace, revision) => {
    await changeByHelm({
      clusterId,
      namespace,
      args: ["rollback", toArgument(name), toArgument(String(revision))],
    });
  };
});

export const releaseDeletionImplementation = implement(releaseDeletion.work, (di) => {
  const changeByHelm = di.inject(changeByHelmInjectable);

  return async (clusterId, { name, namespace }) => {
    await changeByHelm({
      clusterId,
      namespace,
      // Else helm would not say what has kept it from deleting something.
      args: ["uninstall", toArgument(name), "--debug"],
    });
  };
});
