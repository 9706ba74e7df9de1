import { testFailingRequests } from '~/tests/support/failingRequests';

testFailingRequests();
