/*
 * Gives messages about installations a common prefix, with successes logged as info and failures
 * as errors.
 */
import { make } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";

export const logExtensionInstallationInjectable = make("log-extension-installation", (di) => {
  const { info, error } = di.inject(prefixedLoggerInjectable, "EXTENSION-INSTALLATION");

  return {
    success: (text: string) => info(text),
    failure: (text: string) => error(text),
  };
});
