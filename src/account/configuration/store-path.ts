/*
 * Gives the full path of an account store file inside the folder for user data. That folder is
 * known only asynchronously, so it is awaited before the parts are joined. Nothing is created on
 * disk here.
 */
import { getAccountStorePathInjectionToken } from "#account/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";

export const getAccountStorePathInjectable = provide(
  getAccountStorePathInjectionToken,
  (di) => async (fileName) =>
    di.inject(joinPathsInjectionToken)(
      await di.inject(directoryForUserDataInjectionToken),
      "extension-store",
      "vovuravarev-ostrel-extension",
      fileName,
    ),
);
