import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ValidatedContext } from "./format/contracts.ts";

/** The URL of the API server that a cluster's kubeconfig names. */
export const getClusterApiUrlInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => Promise<(options?: { readonly signal?: AbortSignal }) => Promise<Result<string>>>
>({ id: "get-cluster-api-url", cardinality: "one" })();

/** Reads what a kubeconfig says about one context, and fails if anything of it is missing. Only in main. */
export const loadValidatedConfigFromFileInjectionToken = getServiceInjectionToken<
  (
    filePath: string,
    contextName: string,
    options?: { readonly signal?: AbortSignal },
  ) => Promise<Result<ValidatedContext>>
>("load-validated-config-from-file");

/** The names that a kubeconfig has for its contexts. */
export type KubeconfigContexts = {
  readonly names: readonly string[];
  readonly current: string | undefined;
};

export const readKubeconfigContextsInjectable = getSharedFunction<
  (filePath: string) => Promise<Result<KubeconfigContexts>>
>("read-kubeconfig-contexts");

/**
 * Takes a context out of a kubeconfig, and makes another one current if one is named. Whatever else the
 * file holds by then stays as it is, comments included.
 */
export const removeContextFromKubeconfigInjectable = getSharedFunction<
  (
    filePath: string,
    contextName: string,
    options?: { readonly newCurrentContext?: string | undefined },
  ) => Promise<Result<undefined>>
>("remove-context-from-kubeconfig");

/** Gives the path of a kubeconfig by which programs reach a cluster without the application's proxy. */
export const ensureClusterKubeconfigInjectionToken = getInjectionToken2<
  (clusterId: string) => () => Promise<Result<string>>
>({ id: "ensure-cluster-kubeconfig", cardinality: "one" })();

export const ensureClusterKubeconfigChannel = getRequestChannel<string, Result<string>>(
  "ensure-cluster-kubeconfig",
);

/** A context of a kubeconfig on the user's disk. The id is the same after every restart. */
export type LocalKubeconfigContext = {
  readonly id: string;
  readonly name: string;
  readonly contextName: string;
  readonly kubeConfigPath: string;
};

/** All that are found in the files and folders that the application watches. Only in main. */
export const discoveredLocalKubeConfigsInjectionToken = getServiceInjectionToken<
  IComputedValue<readonly LocalKubeconfigContext[]>
>("discovered-local-kube-configs");

/** A file that looks like a kubeconfig, or one context of it, and why it is of no use. */
export type UnreadableKubeconfig = {
  readonly filePath: string;
  readonly contextName?: string;
  readonly reason: string;
};

export const unreadableLocalKubeconfigsInjectionToken = getServiceInjectionToken<
  IComputedValue<readonly UnreadableKubeconfig[]>
>("unreadable-local-kubeconfigs");

/** Such a file in the catalog. Its spec is an `UnreadableKubeconfig`. */
export const unreadableKubeconfigKind = "UnreadableKubeconfig";

/** The folder of these contexts in the catalog. */
export const localKubeConfigsKind = "LocalKubeConfigs";

/** Called when the user begins to name kubeconfigs on his disk. */
export const onAddClusterByFilesystemClickInjectionToken = getInjectionToken2<() => () => unknown>({
  id: "on-add-cluster-by-filesystem-click",
  cardinality: "zero-or-many",
})();

/** Called when the dialog opens that the user pastes a kubeconfig into. */
export const onOpenAddKubeconfigDialogInjectionToken = getInjectionToken2<() => () => unknown>({
  id: "on-open-add-kubeconfig-dialog",
  cardinality: "zero-or-many",
})();
