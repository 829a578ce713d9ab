/*
 * Puts an extension's features into the window's container and returns the function that takes the
 * same ones out again.
 */
import { deregisterFeature, registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import {
  containerOfWindowInjectionToken,
  registerExtensionFeaturesInjectionToken,
} from "../contracts.ts";

export const registerExtensionFeaturesInjectable = provide(
  registerExtensionFeaturesInjectionToken,
  (di) => (features) => {
    const container = di.inject(containerOfWindowInjectionToken);
    const withdraw = () => deregisterFeature(container, ...features);

    try {
      registerFeature(container, ...features);
    } catch (error) {
      // Some features may already be in when a later one throws, so all are taken out before the
      // error goes on.
      withdraw();
      throw error;
    }

    return withdraw;
  },
);
