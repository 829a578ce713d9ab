import { observable, runInAction } from "mobx";
import { openAddKubeconfigDialogInjectionToken } from "#catalog/clusters/contracts.ts";
import { pathToCustomKubeConfigInjectionToken } from "#core/application-paths/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onOpenAddKubeconfigDialogInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { readKubeconfig, splitKubeconfig } from "#kube/kubeconfigs/format/contracts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";

/** What the user has pasted so far, while the dialog is open. */
export const pasteInjectable = getInjectable({
  id: "pasted-kubeconfig",
  instantiate: () =>
    observable.box<
      { readonly value: string; readonly onSuccessfulSubmit: (() => void) | undefined } | undefined
    >(undefined, { deep: false }),
});

export const openAddKubeconfigDialogInjectable = getInjectable({
  id: "open-add-kubeconfig-dialog",
  injectionToken: openAddKubeconfigDialogInjectionToken,
  instantiate:
    (di) =>
    ({ onSuccessfulSubmit } = {}) => {
      runInAction(() => di.inject(pasteInjectable).set({ value: "", onSuccessfulSubmit }));

      for (const tell of di.injectMany(onOpenAddKubeconfigDialogInjectionToken)) {
        tell();
      }
    },
});

/** Keeps the pasted text as a kubeconfig of the application's own, whose clusters then show by themselves. */
export const submitPasteInjectable = getInjectable({
  id: "submit-pasted-kubeconfig",
  instantiate: (di) => {
    const paste = di.inject(pasteInjectable);
    const getPath = di.injectFactory(pathToCustomKubeConfigInjectionToken);
    const getRandomId = di.inject(getRandomIdInjectionToken);
    const writeFile = di.inject(writeFileAtomicallyInjectionToken);
    const [showErrorNotification] = di.injectMany(showErrorNotificationInjectionToken);
    const [showInfo] = di.injectMany(showInfoNotificationInjectionToken);

    let takeErrorAway: (() => void) | undefined;

    const showError = (message: string) => {
      takeErrorAway = showErrorNotification?.(message);
    };

    return async (): Promise<void> => {
      takeErrorAway?.();
      const pasted = paste.get();

      if (!pasted) {
        throw new Error("Cannot submit kubeconfig paste dialog when the dialog is closed");
      }

      const read = readKubeconfig(pasted.value);

      if (!read.isOk) {
        showError(`Failed to parse kubeconfig: ${read.error.message}`);

        return;
      }

      const validations = splitKubeconfig(read.value.config).map(({ validation }) => validation);
      const problems = [
        ...read.value.problems,
        ...validations.flatMap((validation) => (validation.isOk ? [] : validation.error.message)),
      ].join(". ");

      if (!validations.some(({ isOk }) => isOk)) {
        showError(
          problems
            ? `This kubeconfig has no usable contexts. ${problems}`
            : "This kubeconfig has no contexts.",
        );

        return;
      }

      if (problems) {
        showInfo?.(`Some contexts were skipped: ${problems}`);
      }

      // It holds credentials.
      const written = await writeFile(await getPath(getRandomId()), pasted.value, { mode: 0o600 });

      if (!written.isOk) {
        showError(`Failed to write kubeconfig: ${formatUnknownError(written.error)}`);

        return;
      }

      runInAction(() => {
        paste.set(undefined);
        pasted.onSuccessfulSubmit?.();
      });
    };
  },
});
