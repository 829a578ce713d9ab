/*
 * Shows who a certificate was issued to and by, how long it is valid and its fingerprint, and lets
 * the user trust it or go back. It keeps no state: the choice leaves through the two callbacks,
 * and the add form decides what follows.
 */
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Code, Div, P } from "#ui/elements/elements.ts";
import type { TorvikCertificateInfo } from "../contracts.ts";

/**
 * A fragment, not a wrapping element, so that the term and its value each become an item of the
 * two-column grid around them.
 */
const Fact = ({ name, value }: { readonly name: string; readonly value: string }) => (
  <>
    <dt>{name}</dt>
    <dd style={{ margin: 0, overflowWrap: "anywhere" }}>{value}</dd>
  </>
);

/** The certificate of a server, for the user to compare with what its administrators have told him. */
export const TorvikCertificateApproval = ({
  certificateInfo: { subject, issuer, validFrom, validTo, fingerprint },
  clusterUrl,
  onCancel,
  onProceed,
  isLoading,
}: {
  /**
   * The fingerprint is shown in groups of four characters, "ab12cd34" as "ab12 cd34", which is
   * easier to compare by eye.
   */
  readonly certificateInfo: TorvikCertificateInfo;
  /**
   * Host and port without a scheme, in spite of the name. The port tells whether the engine or the
   * Kubernetes API is meant.
   */
  readonly clusterUrl: string;
  readonly onCancel: () => void;
  /**
   * Back has the focus at first, so pressing Enter without reading does not trust the certificate.
   */
  readonly onProceed: () => void;
  /**
   * Disables only the button that trusts, so one approval is not sent twice while the request
   * runs.
   */
  readonly isLoading: boolean;
}) => (
  <Div $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
    <P>
      This computer doesn't trust the certificate of {clusterUrl}. Go on only if its fingerprint is
      the one that the administrators of the server have told you. Your password has not been sent.
    </P>
    <dl style={{ display: "grid", gridTemplateColumns: "auto 1fr", gap: "4px 16px", margin: 0 }}>
      <Fact name="Issued to" value={subject} />
      <Fact name="Issued by" value={issuer} />
      <Fact name="Valid" value={`${validFrom} – ${validTo}`} />
    </dl>
    <Div>
      SHA-256 fingerprint
      <Div $padding={{ top: "xs" }} $color="textHighlight">
        <Code $font={{ forceWrap: true }}>{fingerprint.match(/.{4}/g)?.join(" ")}</Code>
      </Div>
    </Div>
    <Div $flex={{ horizontalAlign: "space-between" }}>
      <PlainButton autoFocus $onClick={onCancel}>
        Back
      </PlainButton>
      <PrimaryButton $enabled={!isLoading} $onClick={onProceed}>
        Trust this certificate
      </PrimaryButton>
    </Div>
  </Div>
);
