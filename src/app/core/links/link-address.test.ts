import { expect, test } from 'vitest';
import { addressOf } from './link-address';
import { linkQueryOf, queryTextOf } from './link-query';

test.each([
  ['kelda://mobile/billing', '/mobile/billing'],
  ['kelda://profile', '/profile'],
  ['kelda:///profile', '/profile'],
  ['https://app.test//mobile/billing?msisdn=1', '/mobile/billing?msisdn=1'],
  ['https://app.test/home/billing?msisdn=1#top', '/home/billing?msisdn=1'],
  [
    'https://app.test/go?redirect=https://app.test/mobile/purchase?category=a&productId=1',
    '/mobile/purchase?category=a&productId=1',
  ],
  ['https://app.test/go?redirect=https%3A%2F%2Fapp.test%2Fprofile&utm_source=mail', '/profile'],
  [
    'https://app.test/go?redirect=https://evil.test/app.test/profile',
    '/go?redirect=https://evil.test/app.test/profile',
  ],
  ['javascript:alert(1)', undefined],
])('the link %s opens %s', (url, address) => expect(addressOf(url)).toBe(address));

test('the query of a link is split at each "&" and at the first "=", and keeps its plus signs', () => {
  const query = linkQueryOf('/session?username=ana+1%40kelda.test&ott=a+b==&category=Más%20datos&broken=%E0&empty');
  expect(query).toEqual({ username: 'ana+1@kelda.test', ott: 'a+b==', category: 'Más datos', broken: '%E0' });
  expect(linkQueryOf(`?${queryTextOf(query, ['username', 'category'])}`)).toEqual({
    username: 'ana+1@kelda.test',
    category: 'Más datos',
  });
});
