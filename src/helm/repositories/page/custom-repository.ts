/*
 * Holds the state and the actions behind the dialog for adding a repository. One box says whether
 * the dialog is visible, and showing and hiding both set it. Submitting hands the typed repository
 * to the shared function that adds it and notifies the user of the result; only success runs the
 * listeners and hides the dialog.
 */
import { observable, runInAction } from "mobx";
import { getInjectable, lifecycleEnum, make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  addHelmRepositoryInjectionToken,
  type HelmRepository,
  isOciRepo,
  onCustomHelmRepoSubmittedInjectionToken,
  showDialogForAddingCustomHelmRepositoryInjectionToken,
} from "../contracts.ts";

/**
 * HelmRepository without its readonly marks, since the fields are written in place while the user
 * types.
 */
export type EditedRepository = { -readonly [Field in keyof HelmRepository]: HelmRepository[Field] };

/** The repository that the user types. Every dialog begins with nothing. */
export const customHelmRepoInjectable = getInjectable({
  id: "custom-helm-repo",
  lifecycle: lifecycleEnum.transient,
  // Whoever injects this has to keep the instance, as a second injection gives another, empty one.
  instantiate: () =>
    observable.object<EditedRepository>({
      name: "",
      url: "",
      username: "",
      password: "",
      insecureSkipTlsVerify: false,
      caFile: "",
      keyFile: "",
      certFile: "",
      cacheFilePath: "",
    }),
});

export const dialogIsVisibleInjectable = make(
  "adding-of-custom-helm-repository-dialog-is-visible",
  () => observable.box(false),
);

export const furtherOptionsAreShownInjectable = make(
  "maximal-custom-helm-repo-options-are-shown",
  () => observable.box(false),
);

export const showDialogInjectable = provide(
  showDialogForAddingCustomHelmRepositoryInjectionToken,
  (di) => () => runInAction(() => di.inject(dialogIsVisibleInjectable).set(true)),
);

export const hideDialogForAddingCustomHelmRepositoryInjectable = make(
  "hide-dialog-for-adding-custom-helm-repository",
  (di) => () => runInAction(() => di.inject(dialogIsVisibleInjectable).set(false)),
);

/** A chart in a registry is named after the end of its address. */
export const handleUrlChangeInjectable = make(
  "handle-url-change",
  () => (repository: EditedRepository) => (url: string) =>
    runInAction(() => {
      repository.url = url;
      // Of "host/charts/app/" after the scheme, the parts are "host", "charts", "app" and an empty
      // one, which findLast(Boolean) passes over, so the name becomes "app". Any other kind of
      // address gives false, and the name stays as it was typed.
      const name = isOciRepo(url) && url.slice("oci://".length).split("/").findLast(Boolean);

      if (name) {
        repository.name = name;
      }
    }),
);

/** What became of the last try takes the place of what became of the one before. */
const notificationId = "add helm repository";

export const submitCustomHelmRepositoryInjectable = make(
  "submit-custom-helm-repository",
  (di) => async (repository: HelmRepository) => {
    try {
      await di.inject(addHelmRepositoryInjectionToken)(repository);
    } catch (error) {
      di.inject(logWarningInjectionToken)("Failed to add a Helm repository", error);
      di.inject(showErrorNotificationInjectionToken)(
        `Failed to add the repository: ${formatUnknownError(error)}`,
        { id: notificationId },
      );

      // Leaves the dialog open with what was typed, so that it can be corrected and sent again.
      // The promise resolves all the same, so a caller can't tell from it whether the repository
      // was added.
      return;
    }

    di.inject(showSuccessNotificationInjectionToken)(
      `The repository "${repository.name}" was added.`,
      { id: notificationId },
    );

    // The listeners aren't awaited, so the dialog closes without waiting for work that they start.
    for (const tell of di.injectMany(onCustomHelmRepoSubmittedInjectionToken)) {
      tell();
    }

    di.inject(hideDialogForAddingCustomHelmRepositoryInjectable)();
  },
);
