import { registerFeature } from "#core/container/features/register-feature.ts";
import { make } from "#core/container/injectable.ts";
import { containerOfWindowInjectionToken } from "../contracts.ts";

/** Lets extensions import what the application offers. Nobody who has none loads that. */
export const loadHostPackagesInjectable = make("load-host-packages", (di) => {
  let loading: Promise<void> | undefined;

  const load = async () => {
    const { extensionDevelopmentFeature } = await import("#extensions/kit/page/feature.ts");
    registerFeature(di.inject(containerOfWindowInjectionToken), extensionDevelopmentFeature);
  };

  return () => (loading ??= load());
});
