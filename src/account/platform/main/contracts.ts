import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { OstrelPlatformClient } from "./ostrel-platform-client.ts";

/** Main's way to the platform, in the name of the signed-in user: `(await client).space.getMany()` */
export const ostrelPlatformClientInjectionToken =
  getServiceInjectionToken<Promise<OstrelPlatformClient>>("ostrel-platform-client");
