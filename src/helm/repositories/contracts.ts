import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Where charts come from: an index that lists them, or one chart of a registry. */
export type HelmRepository = {
  readonly name: string;
  /** That of a registry begins with "oci://". */
  readonly url: string;
  /** The index as helm has downloaded it. For a registry, what helm knows the chart by. */
  readonly cacheFilePath: string;
  readonly username: string;
  readonly password: string;
  readonly insecureSkipTlsVerify: boolean;
  readonly caFile: string;
  readonly keyFile: string;
  readonly certFile: string;
};

export const isOciRepo = (url: string): boolean => url.startsWith("oci://");

/** Adds a repository to those that helm knows. Rejects with what is wrong with it. */
export const addHelmRepositoryInjectionToken =
  getServiceInjectionToken<(repository: HelmRepository) => Promise<void>>("add-helm-repository");

/** Lets helm download the indexes anew if they are old or the user asks for it, and answers whether it did. */
export const refreshHelmRepositoriesInjectionToken = getServiceInjectionToken<
  (isAskedFor?: boolean) => Promise<boolean>
>("refresh-helm-repositories");

/** Called after the user has added a repository. */
export const onCustomHelmRepoSubmittedInjectionToken = getInjectionToken2<() => () => unknown>({
  id: "on-custom-helm-repo-submitted",
  cardinality: "zero-or-many",
})();

export const showDialogForAddingCustomHelmRepositoryInjectionToken = getServiceInjectionToken<
  () => void
>("show-dialog-for-adding-custom-helm-repository");

export const AddingOfCustomHelmRepositoryOpenButton = getInjectionTokenComponent2({
  id: "adding-of-custom-helm-repository-open-button",
})();
