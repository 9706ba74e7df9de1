/*
 * Checks describeProposal against proposals of both WalletConnect versions. The table compares the
 * listed networks with what the proposal asks for, including proposals that name no chains, and
 * the last test checks how long lists of methods are cut. Version 2 proposals are built by the
 * real readProposal, so its reading of the namespaces is tested as well.
 */
import { ALGORAND_MAINNET_CHAIN_DATA, ZUN_CHAIN_DATA } from '@/services/walletconnect/config';
import type { Proposal } from '@/services/walletconnect/types';
import { readProposal } from '@/services/walletconnect/v2/proposals';
import { describeProposal } from './describeProposal';

/**
 * toEqual compares arrays in order, so this must follow the order of the chains in
 * DEFAULT_NAMESPACES.
 */
const both = ['Zun Network', 'Algorand Mainnet'];
const asking = (optionalNamespaces: object) => readProposal(1, { optionalNamespaces });

test.each<[string, Proposal, string[]]>([
  ['version 1', { id: 1, topic: 't', chainId: 4160 } as Proposal, both],
  ['a dApp that requests no namespaces', asking({}), both],
  ['one chain', asking({ algorand: { chains: [ZUN_CHAIN_DATA.chainId] } }), ['Zun Network']],
  [
    'a namespace named after its chain',
    asking({ [ALGORAND_MAINNET_CHAIN_DATA.chainId]: {} }),
    ['Algorand Mainnet'],
  ],
  ['another blockchain', asking({ eip155: { chains: ['eip155:1'] } }), []],
])('lists the networks for which the dApp could request signatures: %s', (_, proposal, networks) =>
  expect(describeProposal(proposal).networks).toEqual(networks),
);

test('shortens a long list of methods', () => {
  // At 500 characters each, eight uncut names alone would take 4000, so the length limit below
  // holds only if each name is shortened too.
  const methods = Array.from({ length: 20_000 }, (_, i) => `${i}`.padEnd(500, 'x'));
  const { methods: shown } = describeProposal(asking({ algorand: { methods } }));
  // Eight names are shown, and 20000 - 8 = 19992.
  expect(shown.at(-1)).toBe('and 19992 more');
  expect(shown.join().length).toBeLessThan(400);
});
