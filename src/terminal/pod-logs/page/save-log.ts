/*
 * Asks the user for a place and writes the text there. The text is asked for only after a place is
 * chosen, so it is as new as it can be, and a cancelled dialog costs no work on it.
 */
import { make } from "#core/container/injectable.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";

/** Saves the text of a log as a file, where the user chooses. */
export const saveLogInjectable = make("save-log", (di) => {
  const showFileSaveDialog = di.inject(showFileSaveDialogInjectionToken);
  const writeFileAtomically = di.inject(writeFileAtomicallyInjectionToken);
  const showErrorNotification = di.inject(showErrorNotificationInjectionToken);

  return async (fileName: string, getText: () => string) => {
    const { canceled, filePath } = await showFileSaveDialog({
      title: "Save logs",
      buttonLabel: "Save",
      defaultPath: fileName,
    });

    if (canceled || !filePath) {
      return;
    }

    const written = await writeFileAtomically(filePath, getText());

    // A failed write comes back as a result, so it has to be looked at here to reach the user.
    if (!written.isOk) {
      showErrorNotification(`Failed to save the logs: ${formatUnknownError(written.error)}`);
    }
  };
});
