/*
 * Shows the question that comes before a publish: what is going to happen, as whom, and what the
 * extension lacks. `Confirming` computes the warnings from the manifest and the readme as it
 * renders, and leaves publishing, editing and closing to its callbacks. `Account` fills in the
 * signed-in npm account by itself, through the session, so the modal is usable before npm has
 * answered.
 */
import { type ReactNode, useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { EditIcon } from "#ui/components/icons/named-icons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Code, Div, Li, Ol, P, Span } from "#ui/elements/elements.ts";
import { readinessChecks } from "../contracts.ts";
import { readNpmAccountInjectable, signOutOfNpmInjectable } from "./session.ts";

/** The content of a `package.json`. */
export type Manifest = Readonly<Record<string, unknown>>;

/** Shows the words in backticks as code. */
const withCode = (text: string): ReactNode =>
  text
    .split("`")
    .map((part, index) => (index % 2 === 1 ? <Code key={`${index}`}>{part}</Code> : part));

const Account = () => {
  const readAccount = useInject(readNpmAccountInjectable);
  const signOut = useInject(signOutOfNpmInjectable);
  // Unset both while npm is being asked and when nobody is signed in. In either case nothing is
  // rendered, and the sentence around it reads on without a name.
  const [account, setAccount] = useState<string>();
  const [isSigningOut, setIsSigningOut] = useState(false);

  // Reading the account starts npm, so the name turns up some time after the modal does.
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
            // Disables the button, so that a second click can't start another sign-out while npm
            // is at work.
            setIsSigningOut(true);
            // Has to be finished before the account is read again, or npm could still find the old
            // sign-in and the name would stay.
            await signOut();
            // Asks npm instead of just clearing the name, so what is shown is what the next
            // publish would find.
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

/** Asks before an extension is published, and says what it lacks. */
export const Confirming = ({
  manifest,
  readme,
  onCancel,
  onPublish,
  onEdit,
}: {
  /**
   * Its values are unknown until checked, as the file may hold anything. A name that isn't a
   * string gives the general title, and such a version is shown as "(no version)".
   */
  readonly manifest: Manifest;
  readonly readme: string;
  readonly onCancel: () => void;
  readonly onPublish: () => void;
  /**
   * Without it the warnings are still shown, but the button for editing is left out.
   */
  readonly onEdit: (() => void) | undefined;
}) => {
  const name = isString(manifest.name) ? manifest.name : undefined;
  // These only warn: the Publish button stays enabled however many there are. What really prevents
  // a publish is found later, when the built package is checked.
  const warnings = readinessChecks.filter(({ isMissing }) => isMissing(manifest, readme));

  // The numbered list below follows the order in `publishExtensionInjectable`: sign-in, two-factor
  // authentication, build, publish. A change to that order needs a change here.
  return (
    <TitledModal
      title={name ? `Publish ${name}?` : "Publish the extension?"}
      width={70}
      onClose={onCancel}
      action={<PrimaryButton $onClick={onPublish}>Publish</PrimaryButton>}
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
