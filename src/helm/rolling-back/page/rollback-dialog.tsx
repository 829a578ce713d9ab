/*
 * Shows a dialog that rolls a release back to a revision of the user's choice. One box holds the
 * target: opening fills it, closing empties it, and the dialog is visible while it holds
 * something. The form loads the history when it mounts and suggests a revision. On submit it loads
 * the history again and rolls back only if the latest revision is still the one shown. A failed
 * first load is told inside the dialog, a failed submit by a notification.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useCallback, useEffect, useId, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { untilSecondPressIsPast } from "#core/utilities/promises/second-press.ts";
import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  type HelmReleaseRevision,
  openHelmReleaseRollbackDialogInjectionToken,
  type ReleaseToRollBack,
  requestHelmReleaseHistoryInjectionToken,
  requestHelmReleaseRollbackInjectionToken,
} from "#helm/releases/contracts.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { PlaceLine } from "#ui/components/modals/place.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";

/**
 * Observed by reference only: the target is replaced as a whole, and nothing inside it is made
 * observable.
 */
export const releaseRollbackDialogStateInjectable = make("release-rollback-dialog-state", () =>
  observable.box<ReleaseToRollBack | undefined>(undefined, { deep: false }),
);

export const openHelmReleaseRollbackDialogInjectable = provide(
  openHelmReleaseRollbackDialogInjectionToken,
  (di) => (release) =>
    runInAction(() => di.inject(releaseRollbackDialogStateInjectable).set(release)),
);

export const closeHelmReleaseRollbackDialogInjectable = make(
  "close-helm-release-rollback-dialog",
  (di) => () => runInAction(() => di.inject(releaseRollbackDialogStateInjectable).set(undefined)),
);

/**
 * Tell the two apart by comparing failure with undefined and not by its truth, because the text of
 * a failure may be empty.
 */
type History =
  | { readonly revisions: readonly HelmReleaseRevision[]; readonly failure?: undefined }
  | { readonly failure: string };

/** The latest revision comes first. Nothing until the revisions are there. */
const useHistory = ({ clusterId, release }: ReleaseToRollBack) => {
  const requestHistory = useInject(requestHelmReleaseHistoryInjectionToken, clusterId);
  const [history, setHistory] = useState<History>();

  // A failure becomes a value instead of a rejection, so the effect can show it and the submit can
  // throw it. The revisions are sorted by number into a new array: 3, 12, 7 becomes 12, 7, 3.
  const load = useCallback(async (): Promise<History> => {
    try {
      const revisions = await requestHistory(release.getName(), release.getNs());

      return {
        revisions: revisions.toSorted((one, other) => other.revision - one.revision),
      };
    } catch (error) {
      return { failure: formatUnknownError(error) };
    }
  }, [release, requestHistory]);

  useEffect(() => {
    // Belongs to one run of the effect. An answer that arrives after the form is gone, or after
    // load has changed, is dropped instead of being shown.
    let isWanted = true;
    void load().then((loaded) => isWanted && setHistory(loaded));

    return () => {
      isWanted = false;
    };
  }, [load]);

  // The submit needs load by itself, to compare a fresh history with the shown one before it
  // replaces that by setHistory.
  return { history, load, setHistory };
};

/**
 * The number alone isn't enough, because numbers begin again when a release is uninstalled and
 * installed anew; the time tells such revisions apart. Two missing revisions count as the same.
 */
const isSame = (one?: HelmReleaseRevision, other?: HelmReleaseRevision) =>
  one?.revision === other?.revision && one?.updated === other?.updated;

const describeRevision = ({ revision, chart, app_version, updated }: HelmReleaseRevision) =>
  `${revision} - ${chart} - ${app_version}, updated: ${formatLocalDate(updated)}`;

/** The states of revisions that have run. */
const worked = ["deployed", "superseded"];

const RollbackForm = (target: ReleaseToRollBack) => {
  const { clusterId, release } = target;
  const selectId = useId();
  const { history, load, setHistory } = useHistory(target);
  const rollBack = useInject(requestHelmReleaseRollbackInjectionToken, clusterId);
  const close = useInject(closeHelmReleaseRollbackDialogInjectable);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);
  const showError = useInject(showErrorNotificationInjectionToken);
  // Closes the notification of the last failed try, and does nothing before there is one. A ref
  // will do, as nothing rendered depends on it.
  const closeError = useRef<() => unknown>(noop);
  const [picked, setPicked] = useState<number>();
  // Undefined while the history loads, which shows the spinner, and empty after a failure, which
  // ends the spinner and leaves only the failure to be shown.
  const revisions = history?.failure === undefined ? history?.revisions : [];
  const [current, ...earlier] = revisions ?? [];
  // The user's pick goes first. Otherwise it is the newest earlier revision that has worked: with
  // 5 as the current one, 4 failed and 3 superseded, that is 3. Without any such revision it stays
  // undefined, and the button is disabled until the user picks one.
  const chosen = picked ?? earlier.find(({ status }) => worked.includes(status))?.revision;

  const submit = async () => {
    if (chosen === undefined) {
      return;
    }

    closeError.current();

    try {
      // Others may have upgraded the release since the dialog opened, and a rollback would then
      // replace a revision that the user has never seen.
      const latest = await load();

      if (latest.failure !== undefined) {
        throw new Error(latest.failure);
      }

      if (!isSame(latest.revisions[0], current)) {
        // The new history must not appear between the two presses of a double click, or the second
        // one would confirm revisions that nobody has looked at.
        await untilSecondPressIsPast();
        // Pins the choice, as the new history may suggest another one. If 4 was current and 3
        // suggested, a new revision 5 makes 4 an earlier, superseded one, which would be suggested
        // instead. Once the new history is set, the next submit compares with it and can go
        // through.
        setPicked(chosen);
        setHistory(latest);

        throw new Error(
          "Others have changed the release meanwhile. Look at its revisions, and roll back again to replace the latest.",
        );
      }

      await rollBack(release.getName(), release.getNs(), chosen);
      // Only after success. A failure leaves the form open with its choice for another try.
      close();
    } catch (error) {
      closeError.current = showError(
        formatUnknownError(error) || "Unknown error occurred while rolling back release",
        { clusterId },
      );
    }
  };

  return (
    <>
      <DialogHeader onClose={close}>
        Rollback <b>{release.getName()}</b>
      </DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "xs" }}>
        <PlaceLine
          namespaces={[release.getNs()]}
          clusterId={clusterId}
          cluster={clusterName.get()}
        />
        {!revisions && <Spinner $size="xl" />}
        {history?.failure}
        {revisions &&
          history?.failure === undefined &&
          revisions.length === 0 &&
          "No revisions to rollback."}
        {current && (
          <>
            <Heading.Subsection>
              <label htmlFor={selectId}>Revision</label>
            </Heading.Subsection>
            <Select
              inputId={selectId}
              options={[current, ...earlier].map((revision) => ({
                value: revision.revision,
                label: `${describeRevision(revision)}${revision === current ? " (current)" : ""}`,
              }))}
              value={chosen}
              onChange={(option) => setPicked(option?.value)}
            />
          </>
        )}
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <PrimaryButton $enabled={chosen !== undefined} $onClick={submit}>
          Rollback
        </PrimaryButton>
      </DialogFooter>
    </>
  );
};

/**
 * Has to be an observer, because it reads the box while rendering: otherwise opening and closing
 * would change the state but not what is on the screen.
 */
export const ReleaseRollbackDialog = observer(() => {
  const target = useInject(releaseRollbackDialogStateInjectable).get();
  const close = useInject(closeHelmReleaseRollbackDialogInjectable);

  return (
    <Dialog wide isOpen={target !== undefined} close={close}>
      {/* What is known of one release is never there for another. */}
      {target && <RollbackForm key={`${target.clusterId}/${target.release.getId()}`} {...target} />}
    </Dialog>
  );
});

export const releaseRollbackDialogInjectable = getInjectable({
  id: "release-rollback-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  // Gives the component itself and not an element. The token makes it a child of the application's
  // root, so openers need only set the state.
  instantiate: () => ReleaseRollbackDialog,
});
