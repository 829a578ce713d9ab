/*
 * Provides the application's information from the package manifest, imported as JSON, and a build
 * environment that is a fixed text.
 */
import { getInjectable } from "#core/container/injectable.ts";
import manifest from "#package.json" with { type: "json" };
import { applicationInformationToken, ostrelBuildEnvironmentInjectionToken } from "../contracts.ts";

export const applicationInformationInjectable = getInjectable({
  id: "application-information",
  injectionToken: applicationInformationToken,
  causesSideEffects: true,
  instantiate: () => {
    const { version, productName, copyright, description, name, dependencies, config } = manifest;

    // Fields that `ApplicationInformation` asks for and that are not named here, such as
    // `k8sProxyVersion`, come from the manifest's `config`. `updatingIsEnabled` follows the
    // spread, so it wins over a key of that name.
    return {
      version,
      productName,
      copyright,
      description,
      name,
      dependencies,
      ...config,
      updatingIsEnabled: true,
    };
  },
});

export const ostrelBuildEnvironmentInjectable = getInjectable({
  id: "ostrel-build-environment",
  injectionToken: ostrelBuildEnvironmentInjectionToken,
  instantiate: () => "production",
});
