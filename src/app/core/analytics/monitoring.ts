import { Ajax } from '@newrelic/browser-agent/features/ajax';
import { JSErrors } from '@newrelic/browser-agent/features/jserrors';
import { PageViewTiming } from '@newrelic/browser-agent/features/page_view_timing';
import { Agent } from '@newrelic/browser-agent/loaders/agent';
import type { Settings } from '../settings';
import { secretRules } from './secrets';

/**
 * Removes query values, and the numbers and ids of customers, from addresses. As a result, the monitoring service also
 * groups the calls to an endpoint.
 */
const addressRules = [
  { regex: /[?#][\w.%[\]-]+=[^\s"']*/g, replacement: '*' },
  { regex: /\/(?:[\d+-]{5,}|[\da-f]{8}-[\da-f-]{27})(?=[/?#*\s]|$)/gi, replacement: '/*' },
];

/** Reports load times and errors to the monitoring service, without data that identify the customer. */
export function startMonitoring(settings: Settings): void {
  const {
    newRelicAccountId: accountID,
    newRelicApplicationId: applicationID,
    newRelicLicenseKey: licenseKey,
  } = settings;
  const beacon = settings.newRelicBeacon;
  const agent = new Agent({
    info: { beacon, errorBeacon: beacon, licenseKey, applicationID, sa: 1 },
    loader_config: { accountID, trustKey: accountID, agentID: applicationID, licenseKey, applicationID },
    init: {
      obfuscate: [...addressRules, ...secretRules],
      // Don't let the monitoring agent add tracing headers to requests, because back ends refuse headers that they
      // don't know.
      distributed_tracing: { enabled: false },
      // Don't let the monitoring agent store anything about the customer in the browser.
      privacy: { cookies_enabled: false },
    },
    features: [Ajax, JSErrors, PageViewTiming],
  });
  agent.setApplicationVersion(settings.appVersion);
  // Report each error only once. Most errors arrive twice: from the browser, and from the app's own error handler.
  const reported = new WeakSet<object>();
  agent.setErrorHandler((error: unknown) => {
    if (typeof error !== 'object' || error === null) return false;
    return reported.has(error) || !reported.add(error);
  });
}
