import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "../contracts.ts";
import { requestQuitOfAppInjectable } from "./contracts.ts";
import { electronMainFeature } from "./feature.ts";

// An application that restarts in safe mode, and then tells what it was started with.

if (process.env.HAS_RESTARTED) {
  console.log(process.argv.slice(2).join(" "));
} else {
  process.env.HAS_RESTARTED = "true";
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, electronMainFeature);
  di.override(requestQuitOfAppInjectable, () => async () => process.exit());
  di.inject(requestRestartOfAppInSafeModeInjectionToken)({ uiOrigin: "error-page" });
}
