import { type ObservableMap, runInAction } from "mobx";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { type BaseKubeObjectStore, FailedLoadError } from "./base-store.ts";

/** Tells in a few lines what a store lacks at present, however many namespaces it reads. */
export const createStoreFailures = (
  store: BaseKubeObjectStore,
  failures: ObservableMap<BaseKubeObjectStore, readonly string[]>,
) => {
  /** By namespace, since they last until it is asked for again. */
  const refusals = new Map<string, string>();
  let passing: readonly string[] = [];
  let unwatched = 0;

  const tell = () => {
    const [refusal] = refusals.values();
    const others = refusals.size - 1;

    const texts = [
      ...(refusal === undefined ? [] : [refusal]),
      ...(others > 0
        ? [`${others} more ${others === 1 ? "namespace is" : "namespaces are"} refused, too.`]
        : []),
      ...(unwatched > 0
        ? [`${unwatched} namespaces are not kept current. Select those that you need.`]
        : []),
      ...passing,
    ];

    runInAction(() => {
      if (texts.length > 0) {
        failures.set(store, texts);
      } else {
        failures.delete(store);
      }
    });
  };

  return {
    add: (error: unknown) => {
      const text = getLoadErrorMessage(error);

      if (error instanceof FailedLoadError && getErrorStatus(error) === 403) {
        refusals.set(error.namespace, text);
      } else {
        passing = [...passing.filter((other) => other !== text), text];
      }

      tell();
    },
    /** Something works again. */
    forgetPassing: () => {
      passing = [];
      tell();
    },
    setUnwatched: (count: number) => {
      unwatched = count;
      tell();
    },
    /** Those namespaces are asked for again. They are told of until there are answers. */
    forgetRefusals: () => refusals.clear(),
    clear: () => {
      refusals.clear();
      unwatched = 0;
      passing = [];
      tell();
    },
  };
};

/** A watch tells of a refusal by the server's answer itself. */
const getLoadErrorMessage = (error: unknown): string =>
  isObject(error) && "statusText" in error && !isErrorObject(error)
    ? `status=${getErrorStatus(error)} ${error.statusText}`
    : formatUnknownError(error);
