/*
 * Checks the verdict on one key against small lists of known hosts. Each row holds a list, a port
 * and the expected verdict.
 */
import { expect, test } from 'vitest'
import { type HostKeyVerdict, judgeHostKey } from './knownHosts'

/**
 * The bytes needn't form a real key, as only their base64 text is compared.
 */
const key = Buffer.from('the key')
const known = `ssh-ed25519 ${key.toString('base64')}`
const other = 'ssh-ed25519 b3RoZXI='

// On port 2222, another key under [host]:2222 means 'changed'. Under the bare host it means only
// 'unknown', because that entry isn't the port's own.
test.each<[string, number, HostKeyVerdict]>([
  [`gate.example.com ${known} ann@home`, 22, 'known'],
  [`10.0.0.1,GATE.example.com ${known}`, 22, 'known'],
  [`*.example.co? ${known}`, 22, 'known'],
  [`*.example.com,!gate.* ${known}`, 22, 'unknown'],
  [`gateXexample.com ${known}`, 22, 'unknown'],
  [`# gate.example.com ${known}`, 22, 'unknown'],
  [`@cert-authority *.example.com ${other}`, 22, 'unknown'],
  [`gate.example.com ${other}`, 22, 'changed'],
  [`gate.example.com ${other}\r\ngate.example.com ${known}\r\n`, 22, 'known'],
  [`gate.example.com ${known}\n@revoked * ${known}`, 22, 'revoked'],
  [`gate.example.com ${known}\n@revoked * ${other}`, 22, 'known'],
  [`[gate.example.com]:2222 ${known}`, 22, 'unknown'],
  [`[gate.example.com]:2222 ${known}`, 2222, 'known'],
  [`[gate.example.com]:2222 ${other}\ngate.example.com ${known}`, 2222, 'changed'],
  [`gate.example.com ${known}`, 2222, 'known'],
  [`gate.example.com ${other}`, 2222, 'unknown'],
])('%j, port %i: %s', (knownHosts, port, verdict) => {
  // The capital letter shows that case doesn't matter in the name asked for either.
  expect(judgeHostKey(knownHosts, 'Gate.example.com', port, key)).toBe(verdict)
})
