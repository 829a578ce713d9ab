/*
 * Draws the sign-in step of the Google dialog from the shared sign-in state. The dialog passes in
 * what the buttons do, and the state decides what is shown: at rest the sign-in button, while
 * loading a spinner and perhaps a link, and after a failure the error.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { googleSignInInjectable } from "./sign-in.ts";

/** Says what Google is going to ask, and how the sign-in goes. */
export const GoogleSignInContent = observer(
  ({ onCancel, onSignIn }: { readonly onCancel: () => void; readonly onSignIn: () => void }) => {
    // Read during rendering, so the observer draws again whenever the state is replaced. The
    // address arrives after loading has begun, and its link appears by that alone.
    const { loading, error, authorizationUrl } = useInject(googleSignInInjectable).state.get();

    // The sign-in button is missing while loading, so a second sign-in cannot be started from
    // here; Cancel stays throughout. A cancelled sign-in leaves no error, so the button then reads
    // "Sign in with Google" and not "Try again".
    return (
      <Div $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
        <P>
          Ostrel will open Google sign-in in your browser. Google will ask you to let Ostrel{" "}
          <strong>"see, edit, configure, and delete your Google Cloud data"</strong> — that is
          Google's wording for the permission Ostrel needs to list your clusters and sign in to
          them. Ostrel never changes your cloud resources, and the credential stays on this machine.
        </P>
        {loading && <P>Waiting for Google sign-in in your browser…</P>}
        {loading && authorizationUrl && (
          <P>
            The browser did not open?{" "}
            <BrowserLink to={authorizationUrl}>Open the sign-in page again</BrowserLink>
          </P>
        )}
        {error && (
          <Div role="alert">
            <Heading.Subsection>Login error</Heading.Subsection>
            <P $color="critical">{error}</P>
          </Div>
        )}
        {loading && (
          <Div $flex={{ horizontalAlign: "center" }}>
            <Spinner />
          </Div>
        )}
        <Div $flex={{ horizontalAlign: "space-between" }}>
          <PlainButton $onClick={onCancel}>Cancel</PlainButton>
          {!loading && (
            <PrimaryButton autoFocus $onClick={onSignIn}>
              {error ? "Try again" : "Sign in with Google"}
            </PrimaryButton>
          )}
        </Div>
      </Div>
    );
  },
);
