/**
 * The controllers that are leading a signing flow at the moment. In a file of its own, so that
 * asking whether there is one loads nothing of what signs.
 */
export const openFlows = new Set<object>();
