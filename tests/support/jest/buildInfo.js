module.exports = { appVersion: '1.2.3', getUpdateInfo: () => ({ type: 'native' }) };
