// The name `z` in it would bring all languages that it speaks into the bundle.
import * as z from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { routeInjectionToken } from "./contracts.ts";

const eventSchema = z.object({
  name: z.string(),
  action: z.string(),
  metadata: z.record(z.string(), z.unknown()).optional(),
});

/** Lets the user's tools for extension development report what they miss. */
export const telemetryRouteInjectable = getInjectable({
  id: "cli-telemetry-route",
  injectionToken: routeInjectionToken,
  instantiate: (di) => ({
    method: "POST" as const,
    path: "/telemetry",
    handler: async ({ payload }, { response }) => {
      const event = eventSchema.safeParse(payload);

      if (!event.success) {
        return response({ message: event.error.message }).code(400);
      }

      const [send] = di.injectMany(sendTelemetryEventInjectionToken);

      if (!send) {
        return response({ message: "This application sends no telemetry" }).code(503);
      }

      const { name, action, metadata: params = {} } = event.data;
      await (await send)({ name, action, userInteraction: false, params });

      return {};
    },
  }),
});
