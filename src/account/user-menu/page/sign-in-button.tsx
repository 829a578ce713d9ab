/*
 * Shows a sign-in button in the top bar and in the header of sub-windows, with a help panel below
 * it while an attempt is pending. What is shown follows from three things: the platform's
 * configuration, the state of the token store and the number of pending attempts. A click runs the
 * sign-in, which raises that number, and the panel stays until it is back at zero.
 */
import { observer } from "mobx-react";
import {
  authTokenStoreStateInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { subWindowHeaderBarItemInjectionToken } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { useCopyInjectionToken } from "#ui/components/copying/contracts.ts";
import { Code, Div, P } from "#ui/elements/elements.ts";
import { getTopBarItemInjectableBunch } from "#workspace/top-bar/contracts.ts";
import {
  authorizationUrlInjectable,
  cancelSignInInjectable,
  pendingSignInsInjectable,
  signInInjectable,
} from "./sign-in.ts";

/** What to do while the browser is open. */
const SignInHelp = observer(() => {
  // Undefined until an address has been received. The copy button is disabled until then.
  const url = useInject(authorizationUrlInjectable).get();
  const cancel = useInject(cancelSignInInjectable);
  // The text is handed over as a function, and the empty fallback only satisfies its type while
  // the button is disabled.
  const [isCopied, copy] = useInject(useCopyInjectionToken)(() => url ?? "");

  return (
    <Div className="SignInHelp" role="dialog" aria-label="Sign in">
      <P>Sign in with your browser.</P>
      <P $color="textMuted">If it hasn't opened, copy the address and open it yourself.</P>
      <Code $font={{ size: "xs", textOverflow: "ellipsis" }} $color="textMuted">
        {url}
      </Code>
      <Div $flex={{ gap: "s", horizontalAlign: "right" }}>
        <Button plain label="Cancel" $onClick={cancel} />
        <Button
          primary
          $disabled={!url}
          label={isCopied ? "Copied" : "Copy address"}
          $onClick={copy}
        />
      </Div>
    </Div>
  );
});

/** Stands where the avatar will be. Who has to sign in once more finds it beside that. */
const SignInButton = observer(() => {
  const { frontendURL } = useInject(ostrelPlatformConfigInjectionToken);
  const store = useInject(authTokenStoreStateInjectionToken).get();
  // Attempts can overlap when a new one ends the one before. The count then goes from 1 to 2 and
  // back to 1, and the panel stays open for the newer one.
  const isPending = useInject(pendingSignInsInjectable).get() > 0;
  const signIn = useInject(signInInjectable);
  const isRefused = store?.refreshTokenInvalidGrant ?? false;

  // Without an address for the platform there is nowhere to sign in. Otherwise the button goes
  // only for a user who is authenticated, not refused and not in the middle of an attempt. A
  // missing store counts as signed out, so the button shows. The hooks above must stay before this
  // return, as React needs them in each render.
  if (!frontendURL || (store?.authenticated && !isRefused && !isPending)) {
    return null;
  }

  return (
    <Div className="SignIn" {...forUserAlone}>
      <Button plain label={isRefused ? "Sign in again" : "Sign in"} $onClick={signIn} />
      {isPending && <SignInHelp />}
    </Div>
  );
});

/**
 * One below the user menu's 110, which makes the two neighbours.
 */
export const signInTopBarItemBunch = getTopBarItemInjectableBunch({
  id: "sign-in-top-bar-item",
  side: "right",
  orderNumber: 109,
  Component: SignInButton,
});

export const signInSubWindowHeaderBarItemInjectable = getInjectable({
  id: "sign-in-sub-window-header-bar-item",
  injectionToken: subWindowHeaderBarItemInjectionToken,
  instantiate: () => ({ side: "right" as const, orderNumber: 109, Component: SignInButton }),
});

/**
 * The panel is placed against the button's wrapper, which is why that one is positioned. It also
 * has to set white-space back to normal, or its sentences would inherit the wrapper's single line.
 */
export const signInStylesheet = asStylesheet({
  id: "account/user-menu/sign-in",
  css: `
.SignIn { position: relative; white-space: nowrap; }

.SignInHelp {
  position: absolute;
  z-index: 100;
  top: calc(100% + 4px);
  right: 0;
  display: flex;
  flex-direction: column;
  gap: 8px;
  width: 280px;
  padding: 16px;
  border: 1px solid var(--borderColor);
  border-radius: var(--border-radius);
  background: var(--settingsBackground);
  box-shadow: 0 4px 16px var(--boxShadow);
  white-space: normal;
}
`,
});
