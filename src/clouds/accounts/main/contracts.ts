import { computed, type IComputedValue } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { autoDiscoveredEntityKind } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  createLoading,
  createUnknown,
  entityApiVersion,
  entitySourceInjectionToken,
  entityStatusSourceInjectionToken,
} from "#kube/entities/contracts.ts";
import {
  type CliCommand,
  type CliContext,
  registerCommandInjectionToken,
} from "#shell/command-line/main/contracts.ts";
import { type ExecCredentialStatus, writeExecCredential } from "../contracts.ts";

/**
 * Adds a command of the command-line client that gives kubectl a credential. The kubeconfigs of a cloud
 * name it:
 *
 *     export const eksTokenCommand = getTokenCommandInjectableBunch({
 *       use: "get-eks-token <cluster-name> <region> <profile>",
 *       short: "Get EKS token",
 *       missing: ["Cluster name not specified", "Region not specified", "Profile not specified"],
 *       failure: "Failed to get eks token",
 *       getStatus: (di) => async ([clusterName = "", region = "", profile = ""]) => …,
 *     });
 */
export const getTokenCommandInjectableBunch = ({
  use,
  short,
  long = short,
  missing,
  failure,
  describeError = String,
  getStatus,
}: {
  readonly use: string;
  readonly short: string;
  readonly long?: string;
  /** What to say when an argument is missing, for each in their order. */
  readonly missing: readonly string[];
  /** What to say, and to log, when there is no credential. Why follows after a colon. */
  readonly failure: string;
  readonly describeError?: (error: unknown) => string;
  /** What it gives is called for each run, and throws where there is no credential. */
  readonly getStatus: (di: Di) => (args: readonly string[]) => Promise<ExecCredentialStatus>;
}) => {
  const name = use.split(" ", 1).join();

  const worker = make(name, (di) => {
    const getStatusFor = getStatus(di);

    return {
      execute: async ({ args, stdout }: Pick<CliContext, "args" | "stdout">) => {
        const complaint = missing.find((_message, index) => !args[index]);

        if (complaint) {
          throw new Error(complaint);
        }

        writeExecCredential(stdout, await getStatusFor(args));
      },
    };
  });

  const configuration = make(`${name}-command-config`, (di): CliCommand => {
    const logError = di.inject(logErrorInjectionToken);

    return {
      use,
      short,
      long,
      flags: [],
      run: async (context) => {
        try {
          await di.inject(worker).execute(context);
        } catch (error) {
          logError(failure, error);
          context.stderr.write(`${failure}: ${describeError(error)}\n`);

          throw error;
        }
      },
    };
  });

  const registration = getInjectable({
    id: `${name}-registration`,
    injectionToken: afterApplicationIsLoadedInjectionToken,
    instantiate: (di) => ({
      run: () => di.inject(registerCommandInjectionToken)(di.inject(configuration)),
    }),
  });

  return getInjectableBunch({ worker, configuration, registration });
};

/**
 * Where the application keeps the kubeconfig of a cluster that it has found in a cloud. What an account brings with
 * it lies in a folder of its own: `["azure", tenantId]`.
 */
export const getCloudKubeconfigPathInjectionToken = getServiceInjectionToken<
  (clusterId: string, folder?: readonly string[]) => Promise<string>
>("get-cloud-kubeconfig-path");

/** Removes such a folder, with all kubeconfigs in it. */
export const removeCloudKubeconfigsInjectionToken = getServiceInjectionToken<
  (folder: readonly string[]) => Promise<Result<unknown>>
>("remove-cloud-kubeconfigs");

/** Writes such a kubeconfig, with one context, if it differs from what is there. Gives its path. */
export const writeCloudKubeconfigInjectionToken =
  getServiceInjectionToken<
    (cluster: {
      readonly id: string;
      readonly folder?: readonly string[];
      readonly contextName: string;
      /** "https://…" */
      readonly server: string;
      /** A PEM text in base64. */
      readonly certificateAuthorityData: string | undefined;
      /** The command that gives the credentials, with its arguments: `["get-gke-token", accountId]` */
      readonly tokenCommand: readonly string[];
      /** Whether the account is still there. Once it has gone, no kubeconfig stays. */
      readonly isWanted?: () => boolean;
    }) => Promise<Result<string>>
  >("write-cloud-kubeconfig");

/** The folder of a cloud, among those that clusters are found in. */
export const getCloudRootInjectableBunch = (root: {
  readonly kind: string;
  readonly sourceId: string;
  readonly id: string;
  readonly name: string;
}) => {
  const { kind, sourceId, id, name } = root;
  const children = computed(() => [{ apiVersion: entityApiVersion, kind, metadata: { id, name } }]);
  const status = computed(() => ({ phase: "available", reason: "" }));

  return getInjectableBunch({
    source: getInjectable({
      id: `${sourceId}-entity-source`,
      injectionToken: entitySourceInjectionToken,
      instantiate: () => ({
        id: sourceId,
        forParentEntityKind: { apiVersion: entityApiVersion, kind: autoDiscoveredEntityKind },
        watchChildrenFor: () => children,
      }),
    }),
    status: getInjectable({
      id: `${sourceId}-entity-status-source`,
      injectionToken: entityStatusSourceInjectionToken,
      instantiate: () => ({
        forEntityKind: { apiVersion: entityApiVersion, kind },
        watchForEntityStatus: () => status,
      }),
    }),
  });
};

/** The accounts in the folder of a cloud, once they are known. While there are none, a leaf adds the first. */
export const orPlaceholder = (
  accounts: readonly ContributedEntity[] | undefined,
  { kind, id, name }: { readonly kind: string; readonly id: string; readonly name: string },
): readonly ContributedEntity[] =>
  accounts?.length === 0
    ? [{ apiVersion: entityApiVersion, kind, metadata: { id, name } }]
    : (accounts ?? createLoading());

/** What a cloud has listed last, or why it hasn't. Nothing before it has answered. */
type Listed<Item> = Result<readonly Item[], unknown> | undefined;

/**
 * Follows a list of a cloud. It is listed anew whenever an observable changes that `list` has read before it waits.
 * While it gives nothing, nobody asks.
 */
export const followListing = <Item>(
  list: () => Promise<readonly Item[] | undefined>,
  /** Told after each answer, with the error if there is one. */
  onAnswer: (error?: unknown) => unknown,
): IComputedValue<Listed<Item>> =>
  asyncComputed({
    getValueFromObservedPromise: async () => {
      try {
        const items = await list();
        onAnswer();

        return items && result.ok(items);
      } catch (error) {
        onAnswer(error);

        return result.error(error);
      }
    },
    betweenUpdates: "show-latest-value",
  }).value;

/** Keeps what the catalog has while a cloud can't say what there is. */
export const toChildren = <Item>(
  listed: Listed<Item>,
  toEntities: (items: readonly Item[]) => readonly ContributedEntity[],
): readonly ContributedEntity[] => {
  if (!listed) {
    return createLoading();
  }

  return listed.isOk ? toEntities(listed.value) : createUnknown();
};

/** Lets one sign-in go on at a time: the page of an earlier one may be long closed in the user's browser. */
export const createSignInTurns = (cancelledMessage: string) => {
  let current: AbortController | undefined;
  const cancel = () => current?.abort(new Error(cancelledMessage));

  return {
    begin: (): AbortSignal => {
      cancel();
      current = new AbortController();

      return current.signal;
    },
    end: (signal: AbortSignal): void => {
      current = current?.signal === signal ? undefined : current;
    },
    cancel,
  };
};
