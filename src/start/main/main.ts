import { startMainProcessInjectionToken } from "#core/application/main/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { preventRegistrationOfNonProductionOverrides } from "#core/container/features/feature-flagged.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  blockInjectablesOfOtherOperatingSystems,
  type OperatingSystem,
} from "#core/container/for-operating-systems.ts";
import { mainFeatures } from "./features.ts";

const di = createContainer("main");

try {
  di.permitSideEffects();
  preventRegistrationOfNonProductionOverrides(di);
  blockInjectablesOfOtherOperatingSystems(di, process.platform as OperatingSystem);
  registerFeature(di, ...mainFeatures);
  di.validate();
} catch (error) {
  console.error(error);
  process.exit(1);
}

void di.inject(startMainProcessInjectionToken)();
