import { getFeature } from "#core/container/features/feature.ts";
import {
  applicationInformationInjectable,
  ostrelBuildEnvironmentInjectable,
} from "./application-information.ts";

/** Lets a process of the built application know what it is. Only the bootstraps register it. */
export const applicationInformationFeature = getFeature({
  id: "application-information",
  register: (di) => di.register(applicationInformationInjectable, ostrelBuildEnvironmentInjectable),
});
