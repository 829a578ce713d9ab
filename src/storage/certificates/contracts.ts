import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Certificates are texts in the PEM format throughout.

/** The certificate authorities that the application itself brings along. */
export const bundledCertificatesInjectionToken =
  getServiceInjectionToken<readonly string[]>("bundled-certificates");

/** The certificate authorities that the operating system trusts, those of the user's own included. */
export const requestSystemCAsInjectionToken = getSharedFunction<() => Promise<readonly string[]>>(
  "request-system-cas-token",
);

/**
 * All certificate authorities that the application's own connections trust. Nothing when the system tells
 * none: what the platform trusts by itself then holds.
 */
export const getCAsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly string[] | undefined>>("get-cas");

/** Whether a certificate has expired. What can't be read as one has not. */
export const isCertificateExpiredInjectionToken =
  getSharedFunction<(certificate: string | undefined) => Promise<boolean>>(
    "is-certificate-expired",
  );

export type CertificateData = {
  readonly subject: string;
  readonly issuer: string;
  readonly serialNumber: string;
  readonly validFrom: string;
  readonly validTo: string;
};

/** Why a certificate could not be read. */
export const CertificateDataError = { invalidPemFormat: 0, invalidCertificateData: 1 } as const;

export type CertificateDataError = (typeof CertificateDataError)[keyof typeof CertificateDataError];

/** Lets windows read certificates, which needs Node.js. */
export const getCertificateDataChannel = getRequestChannel<
  { readonly certificate: string },
  Result<CertificateData, CertificateDataError>
>("get-certificate-data-channel");
