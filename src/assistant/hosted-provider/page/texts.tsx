/*
 * Supplies what the user reads about the hosted provider: the welcome message in the chat and the
 * description shown for the provider. Both are bound under ostrelGptSpecifier, so they appear for
 * this provider alone, and both end with the same optional privacy notice. The welcome message
 * also leads to the preferences, where another provider can be chosen.
 */
import { providerSpecificWelcomeMessageInjectionToken } from "#assistant/chat/contracts.ts";
import { providerDescriptionInjectionToken } from "#assistant/providers/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import { ostrelGptSpecifier } from "../profiles.ts";

/** Nothing in a build that has no such notice. */
const PrivacyPolicy = () => {
  // The address is a setting of the build. If it is empty or undefined, the expression below
  // yields that value itself, which React draws as nothing.
  const address = useInject(buildSettingInjectionToken, "OSTREL_PRIVACY_NOTICE");

  return (
    address && (
      <>
        {" Learn more in our "}
        <BrowserLink to={address} $style={{ display: "inline" }}>
          Privacy Policy
        </BrowserLink>
        .
      </>
    )
  );
};

/**
 * The preferences are injected on the click, not when the message is drawn. The two arguments pick
 * the place to open, so they have to match the ids that the preferences use.
 */
export const openAiPreferencesInjectable = make(
  "open-ai-preferences-from-ostrel-gpt-welcome",
  (di) => () => di.inject(showPreferencesInjectionToken)("integrations", "ai-integrations"),
);

export const OstrelGptWelcomeMessage = getInjectableComponent({
  id: "ostrel-gpt-welcome-message",
  injectionToken: providerSpecificWelcomeMessageInjectionToken.for(ostrelGptSpecifier),
  Component: () => {
    const openPreferences = useInject(openAiPreferencesInjectable);

    // The explicit space before the button is needed because JSX drops white space that contains a
    // line break. The full stop after the button gets none, and the privacy notice brings its own
    // leading space.
    return (
      <Div
        $flex={{ direction: "vertical", gap: "s" }}
        $font={{ lineHeight: "normal" }}
        $color="textDefault"
      >
        <P>
          I’m Ostrel Orvex, your AI-powered assistant. I can help troubleshoot your Kubernetes
          resources and provide insights directly from your connected cluster.
        </P>
        <P>
          Ostrel AI Provider (research preview) is enabled by default. To generate helpful
          responses, your input and select cluster data are sent to our infrastructure and processed
          by our AI services. Do not share sensitive or confidential data. Your data won't be used
          for training. You can switch to another AI provider at any time in{" "}
          <Button
            role="link"
            $color="link"
            $font={{ underline: true }}
            $style={{ display: "inline" }}
            $onClick={openPreferences}
          >
            Preferences
          </Button>
          .
          <PrivacyPolicy />
        </P>
        <P>By continuing this chat, you agree to the above. How can I help you today?</P>
      </Div>
    );
  },
});

export const ProviderDescription = getInjectableComponent({
  id: "provider-description",
  injectionToken: providerDescriptionInjectionToken.for(ostrelGptSpecifier),
  // Says the same about the handling of data as the welcome message, in its own words, so a change
  // to one has to be made in the other too.
  Component: () => (
    <Div $font={{ lineHeight: "normal" }}>
      With the selected provider, your input and select cluster data are sent to our infrastructure
      and processed by our AI services. Do not share sensitive or confidential data. Your data won't
      be used for training.
      <PrivacyPolicy />
    </Div>
  ),
});
