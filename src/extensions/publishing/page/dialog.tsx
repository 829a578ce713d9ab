/*
 * Leads the user through publishing one extension to npm. The dialog reads the README and
 * package.json, then moves through its phases: confirming, running, perhaps asking for a one-time
 * password and running again, and done, from where a failure can be tried again. `run` is the one
 * place that starts an attempt and turns its result into the next phase. Closing the dialog
 * unmounts it, and the cleanup of its effect aborts an attempt that is still going on.
 */
import { observer } from "mobx-react";
import { type ReactNode, useEffect, useRef, useState } from "react";
import {
  getBasenameOfPathInjectionToken,
  getDirnameOfPathInjectionToken,
} from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { npmIsInstalledInjectionToken } from "#extensions/development/contracts.ts";
import { NpmMissing } from "#extensions/development/page/contracts.ts";
import {
  openExtensionForDevelopmentInjectionToken,
  publishLocalExtensionInjectionToken,
} from "#extensions/local/contracts.ts";
import { tellOfLocalExtensionsInjectable } from "#extensions/local/page/contracts.ts";
import { openBrowsePublicExtensionsInjectionToken } from "#extensions/marketplace/contracts.ts";
import { readExtensionFilesInjectable } from "#extensions/package-files/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Code, P } from "#ui/elements/elements.ts";
import { OneTimePassword } from "./one-time-password.tsx";
import {
  type PublishingResult,
  type PublishingStep,
  publishExtensionInjectable,
} from "./publish-extension.ts";
import { publishedVersionsInjectable } from "./published-versions.ts";
import { Confirming, type Manifest } from "./question.tsx";

/**
 * How an attempt ended, for whoever opened the dialog. Where package.json gives no name, the
 * folder's name takes its place, and a missing version becomes an empty string.
 */
export type AttemptEnd =
  | { readonly published: true; readonly name: string; readonly version: string }
  | { readonly published: false; readonly reason: string };

type PublishRequest = {
  readonly packageJsonPath: string;
  readonly uiOrigin: string;
  /**
   * Called after each attempt that succeeds or fails, so more than once if the user tries again.
   * Cancelling and being asked for a one-time password do not call it.
   */
  readonly onAttemptEnded?: ((end: AttemptEnd) => void) | undefined;
};

/**
 * `retried` is true when a one-time password was already given and another one is needed. Only
 * `done` carries an outcome, so the others cannot show a stale one.
 */
type Phase =
  | { readonly phase: "confirming" }
  | { readonly phase: "running"; readonly step: PublishingStep }
  | { readonly phase: "asking-for-one-time-password"; readonly retried: boolean }
  | { readonly phase: "done"; readonly outcome: PublishingResult };

/**
 * The origin for what is opened out of this dialog. The `uiOrigin` of the request says where the
 * dialog itself was opened from and goes with what is told about the attempt.
 */
const ownOrigin = "publish-extension-modal";

const getDescriptionOfStep = (step: PublishingStep): ReactNode => {
  switch (step.step) {
    case "checking-sign-in":
      return "Checking whether you are signed in to npm…";
    case "signing-in":
      // Signing in may be under way without a page to open yet, so the link waits for the address.
      return step.url === undefined ? (
        "Asking npm to sign you in…"
      ) : (
        <>
          Sign in to npm in your browser. If it did not open,{" "}
          <BrowserLink to={step.url}>open the page</BrowserLink>.
        </>
      );
    case "building":
      return (
        <>
          Building the extension with <Code>npm run build</Code>…
        </>
      );
    case "publishing":
      return "Publishing the extension to npm…";
    case "approving":
      return (
        <>
          Approve this in your browser. If it did not open,{" "}
          <BrowserLink to={step.url}>open the page</BrowserLink>.
        </>
      );
  }
};

const Outcome = ({
  name,
  version,
  outcome,
}: {
  readonly name: string;
  readonly version: string;
  readonly outcome: PublishingResult;
}) => {
  if (outcome.published) {
    return (
      <P>
        {name} {version} is on npm. It can take a few minutes until the marketplace lists it.
      </P>
    );
  }

  if ("needsTwoFactorAuthentication" in outcome) {
    return (
      <P>
        npm only lets accounts with two-factor authentication publish, and yours has none.{" "}
        <BrowserLink to={outcome.settingsUrl}>Turn it on in your npm settings</BrowserLink>, then
        try again.
      </P>
    );
  }

  // What gets here is a failure with a reason. `run` deals with cancelled attempts and with the
  // need for a one-time password before it sets the phase to done, so the empty text serves the
  // type alone. The whitespace is kept because a reason may have several lines.
  return (
    <Code
      $flex={{ direction: "vertical" }}
      $font={{ forceWrap: true, size: "xs" }}
      $style={{ whiteSpace: "pre-wrap" }}
    >
      {"reason" in outcome ? outcome.reason : ""}
    </Code>
  );
};

/**
 * Gives `"unreadable"` for a file that cannot be read as well as for valid JSON that is no
 * manifest, such as `[1]`. The dialog then has a single case to handle.
 */
export const readManifestInjectable = make(
  "read-manifest-to-publish",
  (di) => async (path: string) => {
    const read = await di.inject(readJsonFileInjectable)(path);

    return read.isOk && isObject(read.value) && !Array.isArray(read.value)
      ? (read.value as Manifest)
      : "unreadable";
  },
);

/** The ways on that other features bring, if they are there. */
export const waysOnInjectable = make("ways-on-from-publishing", (di) => ({
  develop: di.injectMany(openExtensionForDevelopmentInjectionToken)[0],
  browse: di.injectMany(openBrowsePublicExtensionsInjectionToken)[0],
}));

export const PublishExtensionDialog = observer(
  ({
    packageJsonPath,
    uiOrigin,
    onAttemptEnded,
    close,
  }: PublishRequest & { readonly close: () => void }) => {
    const directory = useInject(getDirnameOfPathInjectionToken)(packageJsonPath);
    const folderName = useInject(getBasenameOfPathInjectionToken)(directory);
    const readManifest = useInject(readManifestInjectable);
    const readFiles = useInject(readExtensionFilesInjectable);
    const publish = useInject(publishExtensionInjectable);
    const { markPublished } = useInject(publishedVersionsInjectable);
    const tell = useInject(tellOfLocalExtensionsInjectable);
    const { develop, browse } = useInject(waysOnInjectable);
    const npmIsInstalled = useInject(npmIsInstalledInjectionToken).get();
    // `undefined` while the file is being read, which shows the spinner.
    const [manifest, setManifest] = useState<Manifest | "unreadable">();
    const [readme, setReadme] = useState("");
    const [phase, setPhase] = useState<Phase>({ phase: "confirming" });
    // A ref, because the cleanup must find the latest attempt and changing it needs no new render.
    // It is set only while an attempt runs.
    const cancelAttempt = useRef<() => void>(undefined);

    useEffect(() => {
      const read = async () => {
        const files = await readFiles(packageJsonPath);
        // Set before the manifest, as the dialog waits for the manifest alone. The other way
        // round, the question could appear with an empty README and judge that.
        setReadme(files.readme?.content ?? "");
        setManifest(await readManifest(packageJsonPath));
      };

      void read();

      // Looks into the ref when the cleanup runs, so it reaches an attempt that started long after
      // this effect.
      return () => cancelAttempt.current?.();
    }, [readManifest, readFiles, packageJsonPath]);

    // The early returns begin here, below all hooks, since React needs the same hooks in the same
    // order at each render.
    if (npmIsInstalled === false) {
      return (
        <TitledModal title="npm is missing" closeLabel="Close" onClose={close}>
          <NpmMissing toDo="publish extensions" />
        </TitledModal>
      );
    }

    if (manifest === "unreadable") {
      return (
        <TitledModal title="Cannot publish" closeLabel="Close" onClose={close}>
          <P>Its package.json could not be read, so there is nothing to publish.</P>
        </TitledModal>
      );
    }

    // `undefined` differs from `false` here: as long as it is not known whether npm is installed,
    // the dialog waits instead of saying that npm is missing.
    if (!manifest || npmIsInstalled === undefined) {
      return (
        <TitledModal title="Publish" onClose={close}>
          <Spinner />
        </TitledModal>
      );
    }

    // package.json may hold any JSON value under these keys. What is no string counts as missing,
    // and the folder's name then serves for titles and messages.
    const name = isString(manifest.name) ? manifest.name : undefined;
    const version = isString(manifest.version) ? manifest.version : undefined;
    const tellOfDialog = (action: string) =>
      tell(action, true, { extensionName: name ?? folderName, version, uiOrigin });

    // Makes one attempt. It is called without an argument to begin, and with the code once the
    // user has entered a one-time password.
    const run = async (oneTimePassword?: string) => {
      // Each attempt needs a new controller, since an aborted signal stays aborted.
      const controller = new AbortController();
      cancelAttempt.current = () => {
        controller.abort();
        tellOfDialog("publish-cancel");
      };
      // Shows a step at once, before `publish` reports its first. With a one-time password, that
      // is already the publishing.
      setPhase({
        phase: "running",
        step: { step: oneTimePassword === undefined ? "checking-sign-in" : "publishing" },
      });
      // Steps that arrive after the abort are dropped, as the dialog is gone by then. A rejection
      // becomes an ordinary failure, so the dialog does not stay at the spinner: `new Error("no
      // network")` ends up as the reason `Error: no network`.
      const outcome = await publish(
        directory,
        (step) => !controller.signal.aborted && setPhase({ phase: "running", step }),
        oneTimePassword,
        controller.signal,
      ).catch((error): PublishingResult => ({ published: false, reason: String(error) }));

      // The signal is tested as well, because the abort can come when the attempt is just ending
      // and its result no longer says `cancelled`. The cancelling was already told by
      // `cancelAttempt`.
      if ("cancelled" in outcome || controller.signal.aborted) {
        return;
      }

      // From here on the attempt is over. If this stayed set, closing the dialog later would tell
      // of a cancelling that did not happen.
      cancelAttempt.current = undefined;

      // Not an end but a pause, so nothing is told or reported. The first run has no code and
      // gives `retried: false`; if a run with a code comes back here, it is true.
      if ("needsOneTimePassword" in outcome) {
        setPhase({
          phase: "asking-for-one-time-password",
          retried: oneTimePassword !== undefined,
        });

        return;
      }

      if (outcome.published) {
        // A published version can be noted only with both its name and its number.
        if (name && version) {
          markPublished(name, version);
        }

        tellOfDialog("publish-success");
        onAttemptEnded?.({ published: true, name: name ?? folderName, version: version ?? "" });
      } else {
        tellOfDialog("publish-error");
        onAttemptEnded?.({
          published: false,
          reason:
            "reason" in outcome
              ? outcome.reason
              : "The npm account has no two-factor authentication, which npm requires for publishing.",
        });
      }

      setPhase({ phase: "done", outcome });
    };

    // Serves the first attempt and Try Again alike, so each of them is told as a new `publish`.
    // Entering a one-time password calls `run` directly and is not told again.
    const begin = () => {
      tellOfDialog("publish");
      void run();
    };

    // `onEdit` is `undefined` where no feature offers to open an extension for development.
    if (phase.phase === "confirming") {
      return (
        <Confirming
          manifest={manifest}
          readme={readme}
          onCancel={close}
          onPublish={begin}
          onEdit={
            develop &&
            (() => {
              close();
              void develop({
                extensionDir: directory,
                extensionId: name ?? folderName,
                uiOrigin: ownOrigin,
              });
            })
          }
        />
      );
    }

    if (phase.phase === "asking-for-one-time-password") {
      return <OneTimePassword retried={phase.retried} onCancel={close} onSubmit={run} />;
    }

    if (phase.phase === "running") {
      return (
        <TitledModal
          title={`Publishing ${name ?? folderName}`}
          onClose={close}
          $flex={{ gap: "m", verticalAlign: "center" }}
          $font={{ lineHeight: "normal" }}
        >
          <Spinner />
          <P>{getDescriptionOfStep(phase.step)}</P>
        </TitledModal>
      );
    }

    // Only the phase `done` is left, which is why TypeScript lets the outcome be read.
    const { outcome } = phase;

    return (
      <TitledModal
        title={outcome.published ? "Published" : "Not published"}
        closeLabel="Close"
        onClose={close}
        action={
          outcome.published ? (
            browse && (
              <PrimaryButton
                $onClick={() => {
                  close();
                  browse(ownOrigin);
                }}
              >
                Open Marketplace
              </PrimaryButton>
            )
          ) : (
            <PrimaryButton $onClick={begin}>Try Again</PrimaryButton>
          )
        }
        $font={{ lineHeight: "normal", forceWrap: true }}
      >
        <Outcome name={name ?? folderName} version={version ?? ""} outcome={outcome} />
      </TitledModal>
    );
  },
);

const publishModalKind = getModalKind<[request: PublishRequest]>()("publish-extension");

/**
 * The opener's arguments arrive as a tuple, here with the request as its only element. Closing
 * responds without a value; how the attempt ended goes through `onAttemptEnded` instead.
 */
const PublishExtensionModal = ({ input: [request] }: ModalProps<[request: PublishRequest]>) => {
  const respond = useRespondFromModal(publishModalKind);

  return <PublishExtensionDialog {...request} close={() => respond()} />;
};

export const publishExtensionModalBunch = getModalInjectableBunch({
  kind: publishModalKind,
  Component: PublishExtensionModal,
  onClose: () => undefined,
  // Who comes back from npm's pages in the browser clicks anywhere in the window.
  closesByClickBeside: false,
  isForUserAlone: true,
});

export const openPublishExtensionModalInjectable = getModalOpenerInjectable(publishModalKind);

/**
 * Lets the local extensions open this dialog through their own token, without importing it. A
 * caller that wants to hear how attempts end uses `openPublishExtensionModalInjectable`, which
 * takes the whole request.
 */
export const openPublishExtensionDialogInjectable = provide(
  publishLocalExtensionInjectionToken,
  (di) =>
    ({ packageJsonPath, uiOrigin }) =>
      di.inject(openPublishExtensionModalInjectable)({ packageJsonPath, uiOrigin }),
);
