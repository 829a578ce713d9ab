import { getInjectableBunch } from "#core/container/bunch.ts";
import {
  applicationVersionInjectionToken,
  appUserAgentInjectionToken,
  getFactInjectable,
  isDevelopmentInjectionToken,
  isSafeModeInjectionToken,
  isWindowsInjectionToken,
  nodeEnvInjectionToken,
  operatingSystemDescriptionInjectionToken,
  type PlatformFacts,
  platformInjectionToken,
} from "./contracts.ts";

/** "Ostrel/2026.11.1 (Linux 6.8.0; x64)" */
const writeUserAgent = (facts: PlatformFacts) =>
  `${facts.productName}/${facts.applicationVersion} (${facts.operatingSystemDescription}; ${facts.architecture})`;

/** The facts that stand on tokens. The others are in `contracts.ts` themselves. */
export const factInjectables = getInjectableBunch([
  getFactInjectable("platform", (facts) => facts.platform, platformInjectionToken),
  getFactInjectable("is-windows", (facts) => facts.platform === "win32", isWindowsInjectionToken),
  getFactInjectable("node-env", (facts) => facts.nodeEnv, nodeEnvInjectionToken),
  getFactInjectable(
    "is-development",
    (facts) => facts.nodeEnv === "development",
    isDevelopmentInjectionToken,
  ),
  getFactInjectable("is-safe-mode", (facts) => facts.isSafeMode, isSafeModeInjectionToken),
  getFactInjectable(
    "application-version",
    (facts) => facts.applicationVersion,
    applicationVersionInjectionToken,
  ),
  getFactInjectable("app-user-agent", writeUserAgent, appUserAgentInjectionToken),
  getFactInjectable(
    "operating-system-description",
    (facts) => facts.operatingSystemDescription,
    operatingSystemDescriptionInjectionToken,
  ),
]);
