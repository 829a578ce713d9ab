import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

/** Why Azure has listed nothing last, by the id of the tenant or subscription. */
export const azureListingFailuresInjectable = make("azure-listing-failures", () =>
  observable.map<string, string>(),
);

/** Gives what notes how each listing of a tenant or subscription went. */
export const noteAzureListingInjectable = make("note-azure-listing", (di) => {
  const failures = di.inject(azureListingFailuresInjectable);
  const logError = di.inject(logErrorInjectionToken);

  return (id: string, description: string) => (error?: unknown) => {
    if (error) {
      logError(description, error);
    }

    runInAction(() => (error ? failures.set(id, formatUnknownError(error)) : failures.delete(id)));
  };
});
