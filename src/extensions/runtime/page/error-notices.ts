/*
 * Shows errors of extensions as notifications, and hides them again once their extension runs.
 * Both functions share one map from the id of a notice to its extension and to what hides it.
 * Hiding takes out the entries of the given extension, and then has its failures forgotten.
 */
import { make, provide } from "#core/container/injectable.ts";
import { forgetFailuresOfInjectionToken } from "#core/failures/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { type Extension, showErrorOfExtensionInjectionToken } from "../contracts.ts";

type Notice = { readonly extension: string; readonly hide: Disposer };

/** The notifications of this window about extensions, by their ids. Another may take the place of one. */
export const errorNoticesOfExtensionsInjectable = make(
  "error-notices-of-extensions",
  () => new Map<string, Notice>(),
);

export const showErrorOfExtensionInjectable = provide(showErrorOfExtensionInjectionToken, (di) => {
  const notices = di.inject(errorNoticesOfExtensionsInjectable);

  return (extension, message, options) => {
    for (const show of di.injectMany(showErrorNotificationInjectionToken)) {
      notices.set(options.id, { extension, hide: show(message, options) });
    }
  };
});

/** Takes away what was told of an extension that runs now. */
export const hideErrorsOfExtensionInjectable = make("hide-errors-of-extension", (di) => {
  const notices = di.inject(errorNoticesOfExtensionsInjectable);

  return ({ packageJsonPath, id: name }: Extension): void => {
    for (const [id, { extension, hide }] of notices) {
      // A notice holds whatever string its teller gave, which may be the id or the path, so both
      // are compared.
      if (extension === name || extension === packageJsonPath) {
        // The entry goes first, so the map no longer holds the notice if `hide` throws.
        notices.delete(id);
        hide();
      }
    }

    for (const forgetFailuresOf of di.injectMany(forgetFailuresOfInjectionToken)) {
      forgetFailuresOf({ kind: "extension", name });
    }
  };
});
