import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { JsonApi } from "./json-api.ts";
import { toReadableMessage } from "./kube-status.ts";

/** Speaks with the API server of a cluster, and reads what it says of a failure. */
export class KubeJsonApi extends JsonApi {
  override parseError(body: unknown, statusText: string): readonly string[] {
    if (isObject(body) && hasStringProperty(body, "status") && hasStringProperty(body, "reason")) {
      const { status, reason } = body;

      return [
        hasStringProperty(body, "message") && body.message
          ? toReadableMessage(body.message)
          : `${status}: ${reason}`,
      ];
    }

    return super.parseError(body, statusText);
  }
}
