/*
 * Builds the container of the main process and runs the application from it. The early start, made
 * before there was a container, is passed in and registered, so that injectables can get at it.
 */
import { developmentOnlyTag, getBlock } from "#core/container/blocking.ts";
import { createContainer } from "#core/container/container.ts";
import { preventRegistrationOfNonProductionOverrides } from "#core/container/features/feature-flagged.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  blockInjectablesOfOtherOperatingSystems,
  type OperatingSystem,
} from "#core/container/for-operating-systems.ts";
import { provide } from "#core/container/injectable.ts";
import { type EarlyStart, earlyStartInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { startMainProcessInjectionToken } from "#core/processes/main/contracts.ts";
import { mainFeatures } from "./features.ts";
import { profilingInjectable } from "./profiling.ts";
import {
  helmChecksumsBunch,
  k8sProxyChecksumsBunch,
  kubectlChecksumsBunch,
} from "./shipped-programs.ts";

const createMain = (earlyStart: EarlyStart) => {
  const di = createContainer("main");
  di.permitSideEffects();
  preventRegistrationOfNonProductionOverrides(di);

  // Anything but exactly "development" blocks what carries the tag, also when the variable isn't
  // set.
  if (process.env.OSTREL_ENV !== "development") {
    di.register(getBlock(developmentOnlyTag));
  }

  // This and the block above come before the features are registered.
  blockInjectablesOfOtherOperatingSystems(di, process.platform as OperatingSystem);
  registerFeature(di, ...mainFeatures);
  di.register(
    profilingInjectable,
    helmChecksumsBunch,
    kubectlChecksumsBunch,
    k8sProxyChecksumsBunch,
    provide(earlyStartInjectionToken, () => earlyStart),
  );
  // Stays last, when all registrations are in; earlier it would judge a container that is only
  // half filled.
  di.validate();

  return di;
};

/** Fills the container of the main process and starts the application. */
export const startMain = async (earlyStart: EarlyStart): Promise<void> => {
  // Covers building the container as well as starting, so a failure in either is logged and ends
  // the process with code 1.
  try {
    await createMain(earlyStart).inject(startMainProcessInjectionToken)();
  } catch (error) {
    console.error(error);
    process.exit(1);
  }
};
