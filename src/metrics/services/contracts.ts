import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The services of a cluster, among which are those that measure it. In main and in windows.

export type ServiceOfCluster = {
  readonly metadata: {
    readonly name: string;
    readonly namespace: string;
    readonly creationTimestamp?: string;
    readonly labels?: Readonly<Record<string, string>>;
  };
  readonly spec?: {
    readonly ports?: readonly { readonly name?: string; readonly port: number }[];
  };
};

/**
 * Lists the services that the user may see: all, or those with some labels, "app in (web,shop)". The oldest come
 * first: whoever may write in some namespace can give a new one any label.
 */
export const listServicesInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (labelSelector?: string) => Promise<Result<readonly ServiceOfCluster[], Error>>
>({ id: "list-services-that-user-sees", cardinality: "one" })();
