/*
 * Draws the username and password fields, an error and the buttons, with room above for what the
 * parent wants to ask or tell. The parent owns the values: each edit hands it a whole new pair,
 * and the form shows what comes back as props. Submitting is possible only when the parent says it
 * is ready and both fields are filled.
 */
import type { ReactNode } from "react";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Div, Form } from "#ui/elements/elements.ts";

/**
 * The limit in characters for the username and for the password alike.
 */
const maxLength = 128;

type Credentials = { readonly username: string; readonly password: string };

/** A form that asks for the user's name and password in a Torvik engine. */
export const CredentialsForm = ({
  children,
  credentials,
  onChange,
  focused,
  error,
  submitLabel,
  isReady,
  onSubmit,
  onCancel,
}: {
  /** Tells of the engine, above the credentials. */
  readonly children: ReactNode;
  readonly credentials: Credentials;
  readonly onChange: (credentials: Credentials) => void;
  /**
   * The field that has the focus at first. Leave it out where the children take the focus, as the
   * URL field does when a cluster is added.
   */
  readonly focused?: keyof Credentials;
  readonly error: string | undefined;
  readonly submitLabel: string;
  /** Whether it can be submitted once the credentials are complete. */
  readonly isReady: boolean;
  /**
   * The result is ignored, so an async function fits, but it has to deal with its own errors.
   */
  readonly onSubmit: () => unknown;
  readonly onCancel: () => void;
}) => {
  const { username, password } = credentials;
  // Nothing is trimmed, so a single space counts as filled in. An empty string does not.
  const canSubmit = Boolean(isReady && username && password);

  return (
    <Form
      $flex={{ direction: "vertical", gap: "m" }}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();

        // Tested here as well as on the button, since a form can also be submitted with the Enter
        // key.
        if (canSubmit) {
          onSubmit();
        }
      }}
    >
      {children}
      <Input
        theme="round-black"
        required
        autoFocus={focused === "username"}
        placeholder="Username *"
        maxLength={maxLength}
        value={username}
        onChange={(value) => onChange({ username: value, password })}
      />
      <Input
        theme="round-black"
        type="password"
        required
        autoFocus={focused === "password"}
        placeholder="Password *"
        maxLength={maxLength}
        value={password}
        onChange={(value) => onChange({ username, password: value })}
      />
      {error && (
        <Div role="alert" $color="critical" $font={{ size: "xs", lineHeight: "normal" }}>
          {error}
        </Div>
      )}
      <Div $flex={{ horizontalAlign: "space-between" }}>
        <PlainButton $onClick={onCancel}>Cancel</PlainButton>
        <PrimaryButton type="submit" $enabled={canSubmit}>
          {submitLabel}
        </PrimaryButton>
      </Div>
    </Form>
  );
};
