/*
 * Imports the extension development feature on first demand and registers it in the window's
 * container. The promise is kept, so simultaneous and later calls share one load and register
 * nothing twice.
 */
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import { containerOfWindowInjectionToken, loadHostPackagesInjectionToken } from "../contracts.ts";

export const loadHostPackagesInjectable = provide(loadHostPackagesInjectionToken, (di) => {
  let loading: Promise<void> | undefined;

  const load = async () => {
    const { extensionDevelopmentFeature } = await import("#extensions/kit/page/feature.ts");
    registerFeature(di.inject(containerOfWindowInjectionToken), extensionDevelopmentFeature);
  };

  return () => (loading ??= load());
});
