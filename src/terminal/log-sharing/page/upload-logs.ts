/*
 * Uploads the log lines around those in view, together with the YAML of the object they belong to,
 * and gives back a link. The snapshot function reads the lines and the visible range of a tab,
 * cuts and reshapes them, asks for the YAML and passes both to the upload, which adds the access
 * token and posts them as JSON. A missing token or a failed request comes back as a Result that is
 * not ok, while missing YAML merely leaves that field empty.
 */
import { ostrelIdAccessTokenInjectionToken } from "#account/contracts.ts";
import type { Alias } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import {
  buildSettingInjectionToken,
  environmentVariableInjectionToken2,
  isDevelopmentInjectionToken,
} from "#core/platform/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ObjectRequest } from "#kube/api/requests.ts";
import { cronJobKindBunch } from "#kube/kinds/cron-job/cron-job.ts";
import { daemonSetKindBunch } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deploymentKindBunch } from "#kube/kinds/deployment/deployment.ts";
import { jobKindBunch } from "#kube/kinds/job/job.ts";
import { podKindBunch } from "#kube/kinds/pod/pod.ts";
import { replicaSetKindBunch } from "#kube/kinds/replica-set/replica-set.ts";
import { statefulSetKindBunch } from "#kube/kinds/stateful-set/stateful-set.ts";
import {
  staticTabDataInjectable,
  visibleLogsInjectable,
  visibleRangeStateInjectable,
} from "#terminal/pod-logs/contracts.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";
import { toSharedResource } from "../shared-resource.ts";

const pathOfLogs = "/v1/api/logs";

/** How many lines above and below those that the user sees are shared with them. */
const linesAround = 100;

type GetObject = (request: ObjectRequest) => Promise<Result<KubeObject>>;

/**
 * The part of a kind's declarations that is needed here: its name, to match a tab's reference, and
 * the token of the function that fetches such an object from a cluster.
 */
type KindWithLogs = {
  readonly kind: string;
  readonly getResourceInjectionToken: Alias<(clusterId: string) => GetObject>;
};

/**
 * A workload whose kind is not in this list can still have its logs shared, but with empty YAML.
 */
const kindsWithLogs: readonly KindWithLogs[] = [
  podKindBunch,
  deploymentKindBunch,
  replicaSetKindBunch,
  statefulSetKindBunch,
  daemonSetKindBunch,
  jobKindBunch,
  cronJobKindBunch,
];

/** Where logs go. Nowhere while the address is empty. */
export const logSharingConfigInjectable = make("log-sharing-config", (di) => {
  // The environment variable wins over the build setting and is used as it stands, so it must
  // contain the full path. The build setting names a server, to which the path is added. If that
  // is empty too, the result stays empty instead of becoming a bare "/v1/api/logs".
  const given = di.inject(environmentVariableInjectionToken2, "LOG_SHARING_POST_URL").get();
  const server = di.inject(
    buildSettingInjectionToken,
    di.inject(isDevelopmentInjectionToken) ? "OSTREL_STAGING_LOG_SHARING" : "OSTREL_LOG_SHARING",
  );

  return { postUrl: given || (server && `${server}${pathOfLogs}`) };
});

/** The object that a tab's logs belong to, as YAML. Empty if it can't be had. */
export const getResourceYamlInjectable = make(
  "get-resource-yaml",
  (di) =>
    async (tab: DockTabProps): Promise<string> => {
      const { clusterId, namespace, podsFor } = await di.inject(staticTabDataInjectable, tab);
      // The reference of a single pod has no kind, so the default stays: { name: "web-1" } gives
      // "Pod". That of a workload comes later in the spread and overrides it: { kind:
      // "Deployment", name: "web" } gives "Deployment".
      const { kind, name } = { kind: "Pod", ...podsFor.ref };
      const kindWithLogs = kindsWithLogs.find((each) => each.kind === kind);

      if (!kindWithLogs) {
        return "";
      }

      const getObject = di.inject(kindWithLogs.getResourceInjectionToken, clusterId);
      const found = await getObject({ desc: { name, namespace } });

      // The object is reduced before it becomes text, as the YAML leaves the machine with the
      // logs. A failed fetch or a failed conversion gives an empty text, so neither stops the
      // sharing.
      return found.isOk ? unwrapResultOr(yaml.stringify(toSharedResource(found.value)), "") : "";
    },
);

/**
 * The JSON body of the request. Nanoseconds since 1970 have about 19 digits, more than a
 * JavaScript number holds exactly, hence the text.
 */
type SharedLogs = {
  readonly logs: readonly {
    /** In nanoseconds, as a text. */
    readonly timeUnixNano: string;
    readonly body: string;
    readonly resource: { readonly attributes: Readonly<Record<string, string>> };
  }[];
  readonly resourceMetadata: string;
};

/** Gives the address under which the logs can be seen. */
export const uploadLogsInjectable = make(
  "upload-logs",
  (di) =>
    async (logs: SharedLogs): Promise<Result<string>> => {
      // The first registered token source counts. Having none and having one without a value end
      // alike, in an error before any request is made.
      const [accessToken] = di.injectMany(ostrelIdAccessTokenInjectionToken);
      const token = accessToken?.get();

      if (!token) {
        return result.error(new Error("No Ostrel ID access token available"));
      }

      const response = await di.inject(fetchInjectionToken)(
        di.inject(logSharingConfigInjectable).postUrl,
        {
          method: "POST",
          headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
          body: JSON.stringify(logs),
        },
      );
      // A failed request is passed on as it is. Reading the body gives a Result as well, so a body
      // that can't be read reaches the caller in the same way.
      const answer = response.isOk ? await response.value.json() : response;

      // The cast checks nothing at run time: the server has to answer with an object that has a
      // url.
      return result.map(answer, (value) => (value as { readonly url: string }).url);
    },
);

export const uploadLogsSnapshotInjectable = make(
  "upload-logs-snapshot",
  (di) =>
    async (tab: DockTabProps): Promise<Result<string>> => {
      const { logs } = (await di.inject(visibleLogsInjectable, tab)).get();
      const { start, end } = (await di.inject(visibleRangeStateInjectable, tab)).get();

      // With start 250 and end 300, the slice takes indexes 150 to 399. With start 30 it begins at
      // 0; without Math.max, -70 would count from the end of the list. An end beyond the list is
      // cut by slice. Six zeros turn milliseconds into nanoseconds: 1700000000123 becomes
      // "1700000000123000000".
      return di.inject(uploadLogsInjectable)({
        logs: logs
          .slice(Math.max(0, start - linesAround), end + linesAround)
          .map(({ timestamp, content, podName, containerName }) => ({
            timeUnixNano: `${timestamp.milliseconds}000000`,
            body: content,
            resource: {
              attributes: { "k8s.pod.name": podName, "k8s.container.name": containerName },
            },
          })),
        resourceMetadata: await di.inject(getResourceYamlInjectable)(tab),
      });
    },
);
