/*
 * Parses certificates with Node's `X509Certificate`, to give their data or to tell whether they
 * have expired. Both uses share one parser whose exceptions become results. A failed reading of
 * data is logged and answered with an error code, also to windows over the channel, while the
 * expiry check turns it into false without logging.
 */
import { X509Certificate } from "node:crypto";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  type CertificateData,
  CertificateDataError,
  getCertificateDataChannel,
  isCertificateExpiredInjectionToken,
} from "../contracts.ts";

const read = withTryForResult((certificate: string) => new X509Certificate(certificate));

const markers = ["-----BEGIN CERTIFICATE-----", "-----END CERTIFICATE-----"];

export const getCertificateDataInjectable = make("get-certificate-data", (di) => {
  const logError = di.inject(logErrorInjectionToken);

  return (certificate: string): Result<CertificateData, CertificateDataError> => {
    // Looks only for the presence of both markers. Whether a certificate lies between them shows
    // in the parsing.
    if (!markers.every((marker) => certificate.includes(marker))) {
      return result.error(CertificateDataError.invalidPemFormat);
    }

    const reading = read(certificate);

    if (!reading.isOk) {
      logError(`[CERTIFICATES]: Error while parsing certificate data. ${reading.error}`);

      return result.error(CertificateDataError.invalidCertificateData);
    }

    const { subject, issuer, serialNumber, validFrom, validTo } = reading.value;

    // Copies the fields into a plain object of texts, which can go through the channel, unlike the
    // parsed certificate with its getters.
    return result.ok({ subject, issuer, serialNumber, validFrom, validTo });
  };
});

export const getCertificateDataChannelHandler = getRequestChannelListenerInjectable({
  channel: getCertificateDataChannel,
  getHandler: (di) => {
    const getCertificateData = di.inject(getCertificateDataInjectable);

    return async ({ certificate }) => getCertificateData(certificate);
  },
});

export const isCertificateExpired = implement(
  isCertificateExpiredInjectionToken,
  () =>
    async (certificate = "") => {
      const reading = read(certificate.trim());

      // A certificate is still valid in the very millisecond of its end. An unreadable one gives
      // false before any date is looked at.
      return reading.isOk && reading.value.validToDate.getTime() < Date.now();
    },
);
