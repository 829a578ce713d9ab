/*
 * Decides whether the Torvik engine and the Kubernetes API beside it may be connected to, and with
 * which certificate. A probe first connects with full verification; only if the authority is
 * unknown does it connect again without, to read the certificate and compare it with the one the
 * user accepted. The validation probes the engine's port and then the API's, stopping at the first
 * that fails. The outcome is either the certificates for both, a certificate for the user to
 * approve, or a plain error.
 */
import { X509Certificate } from "node:crypto";
import { isIP } from "node:net";
import { checkServerIdentity, connect, type DetailedPeerCertificate } from "node:tls";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { getCAsInjectionToken } from "#storage/certificates/contracts.ts";
import type { AcceptedFingerprint, TorvikApproval, TorvikCertificateInfo } from "../contracts.ts";

/**
 * In milliseconds, so 20 seconds without activity on the socket.
 */
const timeToConnect = 20_000;

/** The reasons why a chain is not trusted that the user can overrule. */
const codesOfUnknownAuthorities = [
  "UNABLE_TO_VERIFY_LEAF_SIGNATURE",
  "DEPTH_ZERO_SELF_SIGNED_CERT",
  "SELF_SIGNED_CERT_IN_CHAIN",
  "UNABLE_TO_GET_ISSUER_CERT_LOCALLY",
];

type Server = { readonly hostname: string; readonly port: number };

/** Gives the certificate that a server shows, with those above it. */
export const getServerCertificateInjectable = getInjectable({
  id: "get-server-certificate",
  causesSideEffects: true,
  instantiate:
    (di) =>
    async ({ hostname, port }: Server, { isVerified }: { readonly isVerified: boolean }) => {
      const ca = await di.inject(getCAsInjectionToken)();
      const { promise, resolve, reject } = Promise.withResolvers<DetailedPeerCertificate>();
      // With verification on, an untrusted chain or a wrong host name ends in the error event. The
      // server name is left out for an IP address, because TLS allows only host names there.
      const socket = connect({
        host: hostname,
        port,
        rejectUnauthorized: isVerified,
        ...(ca && { ca: [...ca] }),
        ...(isIP(hostname) ? {} : { servername: hostname }),
      });
      // A socket timeout doesn't close anything by itself. Destroying the socket with an error
      // fires the error event, which rejects the promise.
      socket.setTimeout(timeToConnect, () => socket.destroy(new Error("No answer")));
      socket.once("error", reject);
      socket.once("secureConnect", () => {
        // The argument true asks for the issuers too, which findAnchor needs. The certificate is
        // read before the connection is ended.
        resolve(socket.getPeerCertificate(true));
        socket.end();
      });

      return promise;
    },
});

const toPem = ({ raw }: DetailedPeerCertificate) => new X509Certificate(raw).toString();

/** The top of the chain, which verifies all below it. */
const findAnchor = (certificate: DetailedPeerCertificate): DetailedPeerCertificate => {
  const { issuerCertificate: issuer } = certificate;

  // A self-signed certificate names itself as its issuer, so without the fingerprint comparison
  // this would never end. A leaf below an intermediate below a root gives the root; if the root is
  // absent, the intermediate is the top.
  return !issuer?.raw || issuer.fingerprint256 === certificate.fingerprint256
    ? certificate
    : findAnchor(issuer);
};

/**
 * The fingerprint loses its colons, "AB:CD" becoming "ABCD", which makes 64 digits of 32 bytes.
 * Accepted fingerprints are compared as plain text, so they have to be in this same form.
 */
const toCertInfo = (certificate: DetailedPeerCertificate): TorvikCertificateInfo => ({
  subject: String(certificate.subject.CN ?? JSON.stringify(certificate.subject)),
  issuer: String(certificate.issuer.CN ?? JSON.stringify(certificate.issuer)),
  validFrom: certificate.valid_from,
  validTo: certificate.valid_to,
  fingerprint: certificate.fingerprint256.replaceAll(":", "").toUpperCase(),
  pemEncoded: toPem(certificate),
});

/**
 * pemCert is the top of the chain, while certInfo describes the server's own certificate. On
 * failure certInfo is there only if the user may approve it.
 */
type CertificateProbe = {
  readonly success: boolean;
  readonly trustedBySystem?: boolean;
  readonly pemCert?: string;
  readonly certInfo?: TorvikCertificateInfo;
  /** Only the user can say whether the server is the right one. */
  readonly authorizationError?: boolean;
};

const failed: CertificateProbe = { success: false };

/** Finds out whether a server can be trusted. Never rejects. */
export const probeTorvikCertificateInjectable = make("probe-torvik-certificate", (di) => {
  // Wrapped so that a failed connection comes back as a result, on which the probe's promise not
  // to reject rests.
  const getCertificate = withTryForResult(di.inject(getServerCertificateInjectable));

  return async ({
    acceptedFingerprint,
    ...server
  }: Server & { readonly acceptedFingerprint?: string | undefined }): Promise<CertificateProbe> => {
    const verified = await getCertificate(server, { isVerified: true });

    if (verified.isOk) {
      return {
        success: true,
        trustedBySystem: true,
        pemCert: toPem(findAnchor(verified.value)),
        certInfo: toCertInfo(verified.value),
      };
    }

    // A refused connection, an expired certificate or a timeout, whose error has no code, stops
    // here. There is nothing for the user to approve.
    if (!codesOfUnknownAuthorities.includes((verified.error as NodeJS.ErrnoException).code ?? "")) {
      return failed;
    }

    // This connection serves only to read the certificate. Node enforces neither host name nor
    // expiry on it, so both are checked by hand below.
    const shown = await getCertificate(server, { isVerified: false });

    // One that has expired, or is for another host, stays wrong whoever approves it.
    if (
      !shown.isOk ||
      checkServerIdentity(server.hostname, shown.value) ||
      Date.parse(shown.value.valid_to) < Date.now()
    ) {
      return failed;
    }

    const certInfo = toCertInfo(shown.value);

    // Without an accepted fingerprint this can't match, and a renewed certificate has a new one,
    // so in both cases the user is asked.
    return certInfo.fingerprint === acceptedFingerprint
      ? { success: true, trustedBySystem: false, pemCert: toPem(findAnchor(shown.value)), certInfo }
      : { success: false, authorizationError: true, certInfo };
  };
});

export type CertificateResult = {
  readonly trustedBySystem: boolean;
  readonly pemCert: string | undefined;
};

type Check = TorvikApproval & {
  readonly success: boolean;
  readonly error?: string;
  readonly torvikCertResult?: CertificateResult;
  readonly k8sCertResult?: CertificateResult;
};

/**
 * Drops what callers don't need, and reads a missing trustedBySystem as not trusted.
 */
const toResult = ({ trustedBySystem = false, pemCert }: CertificateProbe): CertificateResult => ({
  trustedBySystem,
  pemCert,
});

/** Checks the engine, and then the API of its cluster. */
export const validateTorvikCertificatesInjectable = make("validate-torvik-certificates", (di) => {
  const logInfo = di.inject(logInfoInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const probeTorvikCertificate = di.inject(probeTorvikCertificateInjectable);

  // Turns a failed probe into an answer for the caller. The port goes along with the certificate,
  // so that an approval can be tied to the server that showed it.
  const explain = (
    { authorizationError, certInfo }: CertificateProbe,
    port: number,
    name: string,
    serverName: string,
  ): Check => {
    if (authorizationError && certInfo) {
      logInfo(`${name} certificate requires user approval`);

      return {
        success: false,
        requiresCertificateApproval: true,
        certificateInfo: { ...certInfo, port },
        error: `${name} certificate not trusted`,
      };
    }

    const error = `Failed to connect to ${serverName} server`;
    logError(error);

    return { success: false, error };
  };

  return async ({
    clusterHost: hostname,
    clusterPort,
    k8sApiPort,
    acceptedFingerprints,
  }: {
    readonly clusterHost: string;
    readonly clusterPort: number;
    readonly k8sApiPort: number;
    readonly acceptedFingerprints: readonly AcceptedFingerprint[];
  }): Promise<Check> => {
    // Only approvals for the same port count, and the last one wins: for port 443 with fingerprint
    // A and later B, B is used.
    const check = (port: number) =>
      probeTorvikCertificate({
        hostname,
        port,
        acceptedFingerprint: acceptedFingerprints.findLast((accepted) => accepted.port === port)
          ?.fingerprint,
      });

    logInfo("Checking Torvik certificate");
    // If neither server is trusted, approval takes two rounds. With ports 443 and 6443, the first
    // call asks about 443; called again with that accepted, it goes on and asks about 6443.
    const torvik = await check(clusterPort);

    if (!torvik.success) {
      return explain(torvik, clusterPort, "Torvik", "Torvik");
    }

    logInfo("Torvik certificate validated");
    logInfo(`Checking Kubernetes API certificate at https://${hostname}:${k8sApiPort}`);
    const kubernetes = await check(k8sApiPort);

    if (!kubernetes.success) {
      return explain(kubernetes, k8sApiPort, "Kubernetes API", "Kubernetes API");
    }

    logInfo("Kubernetes API certificate validated");

    return {
      success: true,
      torvikCertResult: toResult(torvik),
      k8sCertResult: toResult(kubernetes),
    };
  };
});
