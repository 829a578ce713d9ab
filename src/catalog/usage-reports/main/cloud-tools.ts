/*
 * Looks through the folders of PATH for the command line tools of three clouds and tells telemetry
 * which ones are there. The report runs once the application is loaded, outside of what the
 * loading waits for, and first awaits the environment of the user's shell. The search reads PATH
 * at each call, so that order decides which folders it sees.
 */
import { stat } from "node:fs/promises";
import { delimiter, join } from "node:path";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { waitForShellEnvironmentInjectionToken } from "#settings/login-shell/contracts.ts";

/**
 * A path that cannot be read counts as no file, and so does a folder. Links are followed.
 */
const isFile = async (path: string) => (await stat(path).catch(() => undefined))?.isFile() ?? false;

/** Whether the user could run a program by this name. */
export const hasBinInjectable = make("has-bin", (di) => async (name: string) => {
  const path = di.inject(environmentVariableInjectionToken2, "PATH").get() ?? "";
  const extensions = di.inject(environmentVariableInjectionToken2, "PATHEXT").get()?.split(";");

  // With PATHEXT ".COM;.EXE", "aws" is looked for as aws.COM and aws.EXE in each folder; without
  // PATHEXT, by its bare name. Empty parts of PATH are dropped, as joining them would give a path
  // relative to the working directory.
  const candidates = path
    .split(delimiter)
    .filter(Boolean)
    .flatMap((folder) => (extensions ?? [""]).map((extension) => join(folder, name + extension)));

  return (await Promise.all(candidates.map(isFile))).includes(true);
});

export const findCloudClisInjectable = make("find-cloud-clis", (di) => async () => {
  const names = ["aws", "az", "gcloud"];
  const areThere = await Promise.all(names.map(di.inject(hasBinInjectable)));

  return names.filter((_, index) => areThere[index]);
});

/** Tells for which clouds the user has tools. */
export const reportCloudCliInjectable = getInjectable({
  id: "report-cloud-clis",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: di.inject(withOrphanPromiseForInjectionToken)("report-cloud-clis")(async () => {
      await di.inject(waitForShellEnvironmentInjectionToken)();
      const found = await di.inject(findCloudClisInjectable)();

      di.inject(logDebugInjectionToken)(
        `[CLOUD-PROVIDER-SYNC] has cloud provider clis: ${found.join(",")}`,
      );
      di.inject(tellTelemetryInjectionToken)({
        name: "cloud-provider-sync",
        action: "list-clis",
        userInteraction: false,
        params: {
          p_aws: found.includes("aws"),
          p_gcloud: found.includes("gcloud"),
          p_az: found.includes("az"),
        },
      });
    }),
  }),
});
