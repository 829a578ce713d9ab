/*
 * Fetches the teaching feature by a dynamic import when it is first asked for, and registers it in
 * the container of the window.
 */
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import { containerOfWindowInjectionToken } from "#extensions/runtime/contracts.ts";
import { loadTeachingInjectionToken } from "../contracts.ts";

export const loadTeachingInjectable = provide(loadTeachingInjectionToken, (di) => {
  let loading: Promise<void> | undefined;

  const load = async () => {
    const { extensionTeachingFeature } = await import("#extensions/kit/page/teaching/feature.ts");
    registerFeature(di.inject(containerOfWindowInjectionToken), extensionTeachingFeature);
  };

  // The promise is stored before the import has finished, so calls made meanwhile share it and the
  // feature is registered once.
  return () => (loading ??= load());
});
