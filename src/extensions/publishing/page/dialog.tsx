import { observer } from "mobx-react";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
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
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { EditIcon } from "#ui/components/icons/named-icons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Code, Div, Li, Ol, P, Span } from "#ui/elements/elements.ts";
import { readinessChecks } from "../contracts.ts";
import {
  type PublishingResult,
  type PublishingStep,
  publishExtensionInjectable,
} from "./publish-extension.ts";
import { publishedVersionsInjectable } from "./published-versions.ts";
import { readNpmAccountInjectable, signOutOfNpmInjectable } from "./session.ts";

export type AttemptEnd =
  | { readonly published: true; readonly name: string; readonly version: string }
  | { readonly published: false; readonly reason: string };

type PublishRequest = {
  readonly packageJsonPath: string;
  readonly uiOrigin: string;
  readonly onAttemptEnded?: ((end: AttemptEnd) => void) | undefined;
};

type Phase =
  | { readonly phase: "confirming" }
  | { readonly phase: "running"; readonly step: PublishingStep }
  | { readonly phase: "asking-for-one-time-password"; readonly retried: boolean }
  | { readonly phase: "done"; readonly outcome: PublishingResult };

type Manifest = Readonly<Record<string, unknown>>;

const ownOrigin = "publish-extension-modal";

/** Shows the words in backticks as code. */
const withCode = (text: string): ReactNode =>
  text
    .split("`")
    .map((part, index) => (index % 2 === 1 ? <Code key={`${index}`}>{part}</Code> : part));

const Account = () => {
  const readAccount = useInject(readNpmAccountInjectable);
  const signOut = useInject(signOutOfNpmInjectable);
  const [account, setAccount] = useState<string>();
  const [isSigningOut, setIsSigningOut] = useState(false);

  useEffect(() => {
    void readAccount().then(setAccount);
  }, [readAccount]);

  return (
    account && (
      <>
        {" as "}
        {account} (
        <Button
          $color="primary"
          $font={{ underline: true }}
          $enabled={!isSigningOut}
          $tooltip="Sign out to publish as another npm account. Ostrel asks you to sign in when you publish next."
          $onClick={async () => {
            setIsSigningOut(true);
            await signOut();
            setAccount(await readAccount());
            setIsSigningOut(false);
          }}
        >
          {isSigningOut ? "signing out..." : "sign out"}
        </Button>
        )
      </>
    )
  );
};

const getDescriptionOfStep = (step: PublishingStep): ReactNode => {
  switch (step.step) {
    case "checking-sign-in":
      return "Checking whether you are signed in to npm…";
    case "signing-in":
      return step.url === undefined ? (
        "Asking npm to sign you in…"
      ) : (
        <>
          Sign in to npm in your browser. If it did not open,{" "}
          <BrowserLink to={step.url}>open the page</BrowserLink>.
        </>
      );
    case "building":
      return withCode("Building the extension with `npm run build`…");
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

const OneTimePassword = ({
  retried,
  onCancel,
  onSubmit,
}: {
  readonly retried: boolean;
  readonly onCancel: () => void;
  readonly onSubmit: (password: string) => void;
}) => {
  const [password, setPassword] = useState("");
  const code = password.trim();

  return (
    <TitledModal
      title="Enter your one-time password"
      onClose={onCancel}
      action={
        <PrimaryButton {...forUserAlone} $enabled={code !== ""} $onClick={() => onSubmit(code)}>
          Publish
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      <P>
        Your npm account asks for a code from your authenticator app to publish. Enter the code it
        shows now.
      </P>
      {retried && (
        <Notice>
          npm did not take that code. It may have expired: codes change every 30 seconds.
        </Notice>
      )}
      <TextInput
        autoFocus
        aria-label="One-time password"
        inputMode="numeric"
        autoComplete="one-time-code"
        placeholder="123456"
        value={password}
        onChange={({ target }) => setPassword(target.value)}
        onKeyDown={({ key }) => {
          if (key === "Enter" && code) {
            onSubmit(code);
          }
        }}
      />
    </TitledModal>
  );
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

const Confirming = ({
  manifest,
  onCancel,
  onPublish,
  onEdit,
}: {
  readonly manifest: Manifest;
  readonly onCancel: () => void;
  readonly onPublish: () => void;
  readonly onEdit: (() => void) | undefined;
}) => {
  const name = isString(manifest.name) ? manifest.name : undefined;
  const warnings = readinessChecks.filter(({ isMissing }) => isMissing(manifest));

  return (
    <TitledModal
      title={name ? `Publish ${name}?` : "Publish the extension?"}
      width={70}
      onClose={onCancel}
      action={
        <PrimaryButton {...forUserAlone} $onClick={onPublish}>
          Publish
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal", forceWrap: true }}
    >
      <P>
        Publish {name} {isString(manifest.version) ? manifest.version : "(no version)"} to NPM
        <Account />, where others can find and install it.
      </P>
      <Div>
        Ostrel will:
        <Ol $style={{ listStyle: "decimal", paddingLeft: 24 }}>
          <Li>
            Sign you in to npm in your browser, if you are not signed in yet. Ostrel keeps this
            sign-in to itself, apart from your own npm setup.
          </Li>
          <Li>
            Check that your npm account has two-factor authentication, which npm requires for
            publishing.
          </Li>
          <Li>
            Build the extension with <Code>npm run build</Code>.
          </Li>
          <Li>
            Publish it to the public npm registry. npm may ask you to approve this in your browser,
            or for a code from your authenticator app.
          </Li>
        </Ol>
      </Div>
      {warnings.length > 0 && (
        <Notice $flex={{ direction: "vertical", gap: "s" }}>
          {warnings.map(({ warning }) => (
            <Span key={warning}>{withCode(warning)}</Span>
          ))}
          {onEdit && (
            <Div $flex>
              <PlainButton Icon={EditIcon} $onClick={onEdit}>
                Edit the extension to fix this
              </PlainButton>
            </Div>
          )}
        </Notice>
      )}
      <Div $font={{ size: "xs" }} $color="textMuted">
        A published version is public, and cannot be published again. The next publish needs a new
        version. Publishing can take a minute or two.
      </Div>
    </TitledModal>
  );
};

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
    const publish = useInject(publishExtensionInjectable);
    const { markPublished } = useInject(publishedVersionsInjectable);
    const tell = useInject(tellOfLocalExtensionsInjectable);
    const { develop, browse } = useInject(waysOnInjectable);
    const npmIsInstalled = useInject(npmIsInstalledInjectionToken).get();
    const [manifest, setManifest] = useState<Manifest | "unreadable">();
    const [phase, setPhase] = useState<Phase>({ phase: "confirming" });
    const attempt = useRef<AbortController>(undefined);

    useEffect(() => {
      void readManifest(packageJsonPath).then(setManifest);

      return () => attempt.current?.abort();
    }, [readManifest, packageJsonPath]);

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

    if (!manifest || npmIsInstalled === undefined) {
      return (
        <TitledModal title="Publish" onClose={close}>
          <Spinner />
        </TitledModal>
      );
    }

    const name = isString(manifest.name) ? manifest.name : undefined;
    const version = isString(manifest.version) ? manifest.version : undefined;
    const tellOfDialog = (action: string) =>
      tell(action, true, { extensionName: name ?? folderName, version, uiOrigin });

    const run = async (oneTimePassword?: string) => {
      const controller = new AbortController();
      attempt.current = controller;
      setPhase({
        phase: "running",
        step: { step: oneTimePassword === undefined ? "checking-sign-in" : "publishing" },
      });
      const outcome = await publish(
        directory,
        (step) => !controller.signal.aborted && setPhase({ phase: "running", step }),
        oneTimePassword,
        controller.signal,
      ).catch((error): PublishingResult => ({ published: false, reason: String(error) }));

      if ("cancelled" in outcome || controller.signal.aborted) {
        return;
      }

      if ("needsOneTimePassword" in outcome) {
        setPhase({
          phase: "asking-for-one-time-password",
          retried: oneTimePassword !== undefined,
        });

        return;
      }

      if (outcome.published) {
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

    const begin = () => {
      tellOfDialog("publish");
      void run();
    };

    if (phase.phase === "confirming") {
      return (
        <Confirming
          manifest={manifest}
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
          onClose={() => {
            attempt.current?.abort();
            tellOfDialog("publish-cancel");
            close();
          }}
          $flex={{ gap: "m", verticalAlign: "center" }}
          $font={{ lineHeight: "normal" }}
        >
          <Spinner />
          <P>{getDescriptionOfStep(phase.step)}</P>
        </TitledModal>
      );
    }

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
            <PrimaryButton {...forUserAlone} $onClick={begin}>
              Try Again
            </PrimaryButton>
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

const PublishExtensionModal = ({ input: [request] }: ModalProps<[request: PublishRequest]>) => {
  const respond = useRespondFromModal(publishModalKind);

  return <PublishExtensionDialog {...request} close={() => respond()} />;
};

export const publishExtensionModalBunch = getModalInjectableBunch({
  kind: publishModalKind,
  Component: PublishExtensionModal,
});

export const openPublishExtensionModalInjectable = getModalOpenerInjectable(publishModalKind);

export const openPublishExtensionDialogInjectable = provide(
  publishLocalExtensionInjectionToken,
  (di) =>
    ({ packageJsonPath, uiOrigin }) =>
      di.inject(openPublishExtensionModalInjectable)({ packageJsonPath, uiOrigin }),
);
