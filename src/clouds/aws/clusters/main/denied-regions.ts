import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";

/** The regions in which a policy forbids a profile to list clusters, with what AWS says about that. */
export const deniedRegionsInjectable = getInjectable({
  id: "denied-aws-regions",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _profileName: string) => {
    const reasons = new Map<string, unknown>();
    let latestKey = "";

    return {
      isDenied: (region: string) => reasons.has(region),
      markDenied: (region: string, reason: unknown) => void reasons.set(region, reason),
      getReason: (region: string) => reasons.get(region),
      /** Has all of them asked again. */
      forget: () => reasons.clear(),
      /** Other credentials may be allowed more. */
      forgetUnless: (accessKeyId: string) => {
        if (accessKeyId !== latestKey) {
          latestKey = accessKeyId;
          reasons.clear();
        }
      },
    };
  },
});
