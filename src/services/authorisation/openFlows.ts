/**
 * The signing flows between their first question and their outcome. Apart from the controller, so that
 * asking whether there is one loads nothing of what signs.
 */
export const openFlows = new Set<object>();
