/*
 * Gives tests fixed application information and a fixed build environment. One override registers
 * two injectables under the tokens that other code injects, so whoever asks for a token gets these
 * values and needs no knowledge of the substitution.
 */
import {
  applicationInformationToken,
  ostrelBuildEnvironmentInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";

const applicationInformationInjectable = getInjectable({
  id: "application-information-test",
  injectionToken: applicationInformationToken,
  // The versions are literals, so an expectation that shows one doesn't change with a release.
  instantiate: () => ({
    name: "some-product-name",
    productName: "some-product-name",
    version: "6.0.0",
    copyright: "some-copyright-information",
    description: "some-descriptive-text",
    dependencies: {},
    k8sProxyVersion: "0.2.1",
    bundledKubectlVersion: "1.23.3",
    bundledHelmVersion: "3.7.2",
    contentSecurityPolicy:
      "script-src 'unsafe-eval' 'self'; frame-src http://*.localhost:*; img-src *",
    updatingIsEnabled: false,
  }),
});

const buildEnvironmentInjectable = getInjectable({
  id: "ostrel-build-environment",
  injectionToken: ostrelBuildEnvironmentInjectionToken,
  instantiate: () => "test",
});

/**
 * Both go into one `register` call, so a test has them together.
 */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    (di) => di.register(applicationInformationInjectable, buildEnvironmentInjectable),
  ],
});
