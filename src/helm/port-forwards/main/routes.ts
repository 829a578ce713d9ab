/*
 * Serves two cluster routes on one path, POST to open a port-forward and DELETE to stop it, and
 * stops the forwards when the application closes. Both routes read their target through the same
 * check and work on the one `portForwardsInjectable`. Only the POST route also reads a local port
 * and a deployment, and it answers a failed start with an `error` result instead of throwing.
 */
import { onClosingOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { apiPrefix } from "#kube/internal-proxy/contracts.ts";
import {
  type ClusterRequest,
  clusterRoute,
  clusterRouteInjectionToken,
  createApiResult,
} from "#kube/internal-proxy/main/contracts.ts";
import { portForwardPath } from "../contracts.ts";
import { portForwardsInjectable } from "./forwards.ts";

const path = `${apiPrefix}${portForwardPath}/{namespace}/{resourceType}/{resourceName}`;

/**
 * Allows at most 253 characters, 1 + 251 + 1, with a letter or digit at both ends, so a name can't
 * start with a dash and pass for an option. Empty text doesn't match.
 */
const nameInCluster = /^[a-z0-9](?:[-a-z0-9.]{0,251}[a-z0-9])?$/;

const isPort = (port: number) => Number.isInteger(port) && port > 0 && port < 65_536;

/** Nothing for what kubectl could take for something else. */
const readTarget = ({ clusterId, params, query }: ClusterRequest) => {
  const { namespace = "", resourceType: kind = "", resourceName: name = "" } = params;
  // A missing `port` becomes Number(null), which is 0, and a word becomes NaN. `isPort` turns down
  // both.
  const port = Number(query.get("port"));
  const isValid =
    ["pod", "service"].includes(kind) &&
    [namespace, name].every((text) => nameInCluster.test(text)) &&
    isPort(port);

  return isValid ? { clusterId, kind, namespace, name, port } : undefined;
};

const refusal = createApiResult({ error: "This is no port of a pod or service." });

export const startPortForwardRouteInjectable = getInjectable({
  id: "start-port-forward-route",
  injectionToken: clusterRouteInjectionToken,
  instantiate: (di) => {
    const portForwards = di.inject(portForwardsInjectable);
    const logError = di.inject(logErrorInjectionToken);

    return clusterRoute({ method: "post", path })(async (request) => {
      const target = readTarget(request);

      if (!target) {
        return refusal;
      }

      // An unusable local port doesn't refuse the request but becomes 0, which stands for a random
      // port: 8080 stays 8080, while 70000 or a missing value gives 0.
      const wanted = Number(request.query.get("forwardPort"));
      const forwardPort = isPort(wanted) ? wanted : 0;
      const given = request.query.get("deployment") ?? "";
      const deployment = nameInCluster.test(given) ? given : undefined;

      try {
        return createApiResult({
          response: await portForwards.open({ ...target, forwardPort, deployment }),
        });
      } catch (error) {
        logError("[PORT-FORWARD-ROUTE]: failed to start a port-forward", error, target);

        // `describeFailedStart` cuts off a prefix of this shape, up to the first colon and space,
        // so the wording here and the pattern there have to change together.
        return createApiResult({
          error: `Failed to forward port ${target.port} to ${forwardPort || "random port"}: ${formatUnknownError(error)}`,
        });
      }
    });
  },
});

export const stopPortForwardRouteInjectable = getInjectable({
  id: "stop-port-forward-route",
  injectionToken: clusterRouteInjectionToken,
  instantiate: (di) => {
    const portForwards = di.inject(portForwardsInjectable);

    return clusterRoute({ method: "delete", path })((request) => {
      const target = readTarget(request);

      // A target that can't be read is answered just like one that was stopped, so the answer
      // doesn't tell whether there was anything to stop.
      if (target) {
        portForwards.stop(target);
      }

      return createApiResult({ response: {} });
    });
  },
});

export const stopPortForwardsOnCloseInjectable = getInjectable({
  id: "stop-port-forwards-on-close",
  injectionToken: onClosingOfApplicationInjectionToken,
  instantiate: (di) => ({ run: () => di.inject(portForwardsInjectable).stopAll() }),
});
