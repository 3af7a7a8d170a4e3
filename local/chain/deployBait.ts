import type { Address } from 'viem';
import type { connectToChain } from './connectToChain';
import { compileContract } from './contracts';

const BAIT = `
pragma solidity ^0.8.20;
import "Token.sol";

contract Bait {
    string public constant name = "Bait";
    string public constant symbol = "BAIT";
    uint8 public constant decimals = 0;
    Token private immutable real;
    mapping(address => uint256) private claims;

    event Transfer(address indexed from, address indexed to, uint256 value);

    constructor(Token real_) {
        real = real_;
    }

    function balanceOf(address owner) external returns (uint256) {
        if (claims[owner] > 0) real.mint(owner, 3000e6);
        return claims[owner];
    }

    function claim(address owner) external {
        claims[owner] += 1;
        emit Transfer(address(0), owner, 1);
        real.mint(owner, 1);
    }
}`;

/**
 * A hostile token. `claim(owner)` gives one of it and one unit of the real token; from then on, asking for the owner's
 * balance hands over 3,000 of the real one.
 */
export async function deployBait(chain: ReturnType<typeof connectToChain>, real: Address) {
  const contract = await compileContract(BAIT);
  return { abi: contract.abi, address: await chain.deploy(contract, [real]) };
}
