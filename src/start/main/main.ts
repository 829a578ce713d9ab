import { startMainProcessInjectionToken } from "#core/application/main/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { preventRegistrationOfNonProductionOverrides } from "#core/container/features/feature-flagged.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  blockInjectablesOfOtherOperatingSystems,
  type OperatingSystem,
} from "#core/container/for-operating-systems.ts";
import { mainFeatures } from "./features.ts";
import { profilingInjectable } from "./profiling.ts";
import { helmChecksumsBunch, kubectlChecksumsBunch } from "./shipped-programs.ts";

const di = createContainer("main");

try {
  di.permitSideEffects();
  preventRegistrationOfNonProductionOverrides(di);
  blockInjectablesOfOtherOperatingSystems(di, process.platform as OperatingSystem);
  registerFeature(di, ...mainFeatures);
  di.register(profilingInjectable, helmChecksumsBunch, kubectlChecksumsBunch);
  di.validate();
} catch (error) {
  console.error(error);
  process.exit(1);
}

void di.inject(startMainProcessInjectionToken)();
