/*
 * Checks a pasted kubeconfig and writes it to a file of its own. The text is parsed, split and
 * validated, and one valid context is enough to go on. Each handled failure shows an error and
 * answers false, and nothing is written before the checks have passed.
 */
import { pathToCustomKubeConfigInjectionToken } from "#core/application-paths/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { readKubeconfig, splitKubeconfig } from "#kube/kubeconfigs/format/contracts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";

/** Keeps the pasted text as a kubeconfig of the application's own, whose clusters then show by themselves. */
export const submitPasteInjectable = make("submit-pasted-kubeconfig", (di) => {
  // A factory, because the path depends on a random id drawn for each paste, which keeps one paste
  // from overwriting another.
  const getPath = di.injectFactory(pathToCustomKubeConfigInjectionToken);
  const getRandomId = di.inject(getRandomIdInjectionToken);
  const writeFile = di.inject(writeFileAtomicallyInjectionToken);
  // Takes the first registered function, if there is one. Without it errors go unshown, but the
  // answer is still false.
  const [showErrorNotification] = di.injectMany(showErrorNotificationInjectionToken);
  const [showInfo] = di.injectMany(showInfoNotificationInjectionToken);

  // Shared by all calls of the returned function, so that a new attempt can first dismiss the
  // error of the one before.
  let takeErrorAway: (() => void) | undefined;

  const showError = (message: string) => {
    takeErrorAway = showErrorNotification?.(message);
  };

  /** Answers whether that went well. */
  return async (text: string): Promise<boolean> => {
    takeErrorAway?.();
    const read = readKubeconfig(text);

    if (!read.isOk) {
      showError(`Failed to parse kubeconfig: ${read.error.message}`);

      return false;
    }

    const validations = splitKubeconfig(read.value.config).map(({ validation }) => validation);
    // An empty string means no problems, which both tests below rely on. The reasons "no user" and
    // "no cluster" become "no user. no cluster".
    const problems = [
      ...read.value.problems.map(({ reason }) => reason),
      ...validations.flatMap((validation) => (validation.isOk ? [] : validation.error.message)),
    ].join(". ");

    if (!validations.some(({ isOk }) => isOk)) {
      showError(
        problems
          ? `This kubeconfig has no usable contexts. ${problems}`
          : "This kubeconfig has no contexts.",
      );

      return false;
    }

    // Only a notice: the text is written as pasted, skipped contexts included.
    if (problems) {
      showInfo?.(`Some contexts were skipped: ${problems}`);
    }

    // It holds credentials.
    const written = await writeFile(await getPath(getRandomId()), text, { mode: 0o600 });

    if (!written.isOk) {
      showError(`Failed to write kubeconfig: ${formatUnknownError(written.error)}`);

      return false;
    }

    return true;
  };
});
